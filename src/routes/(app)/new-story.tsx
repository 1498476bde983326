export { NewStoryScreen as default } from '@/channels/stories/NewStoryScreen';
