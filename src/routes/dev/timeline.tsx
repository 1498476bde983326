export { TimelineGallery as default } from '@/ui/gallery/TimelineGallery';
