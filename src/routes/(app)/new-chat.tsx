export { NewChatScreen as default } from '@/people/NewChatScreen';
