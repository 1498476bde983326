/*
 * Shows the inverted list's gallery as a page of its own.
 */
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen('InvertedListGallery');
