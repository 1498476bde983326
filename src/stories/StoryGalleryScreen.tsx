export { NotBuiltYet as StoryGalleryScreen } from '@/ui/layout/NotBuiltYet';
