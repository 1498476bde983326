/** What the attach button opens. None of it is loaded before somebody may need it. */
export { CameraCapture } from '@/media/camera/CameraCapture';

export { AttachSheet } from './AttachSheet';
export { MediaPreview } from './MediaPreview';
