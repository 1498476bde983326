export { StoryGalleryScreen as default } from '@/stories/StoryGalleryScreen';
