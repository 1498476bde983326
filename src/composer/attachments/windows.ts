/** What the attach button opens. None of it is loaded before somebody may need it. */
export { AttachSheet } from './AttachSheet';
export { MediaPreview } from './MediaPreview';
