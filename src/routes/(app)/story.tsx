export { StoryScreen as default } from '@/channels/stories/StoryScreen';
