import { config } from '@/lib/config';

/** Between the lines of a post's text: it is read like a page. */
export const POST_LINE_GAP = 7;

/** Photos and videos run across the whole card. */
export const POST_MEDIA_BOUNDS = {
  ...config.mediaLayout,
  maxWidthMobileRatio: 1,
  maxWidthDesktop: Infinity,
};
