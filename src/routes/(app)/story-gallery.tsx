export { StoryGalleryScreen as default } from '@/channels/stories/StoryGalleryScreen';
