export { NewChannelScreen as default } from '@/people/NewChannelScreen';
