export { StoryScreen as default } from '@/stories/StoryScreen';
