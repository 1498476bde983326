export { NewStoryScreen as default } from '@/stories/NewStoryScreen';
