/** How high what a message holds will be, before it is drawn. */
import { config } from '@/lib/config';
import type { Size } from '@/lib/geometry';
import { mediaGroupBox } from '@/media/grid/album/useMediaGroupBox';
import { calculateMediaLayout, type MediaBounds } from '@/media/grid/mediaLayout';
import type { BoxMedia } from '@/messages/types';
import { bubbleCircleSize } from '@/voice/videoNotes/growth';

/** Of the mean letter, as a share of the text size. */
const LETTER_WIDTH = 0.53;

/**
 * Counts the rows of each line by its mean letters. At a width of 265 and a size of 10 a row holds
 * 50, so 120 letters take 3 rows. An empty line still takes one.
 */
export const textHeight = (text: string, width: number, size: number, lineHeight: number) => {
  const perLine = width / (size * LETTER_WIDTH);
  const lines = text
    .split('\n')
    .reduce((count, line) => count + Math.max(1, Math.ceil(line.length / perLine)), 0);
  return lines * lineHeight;
};

/**
 * The shorter side counts, since the note is shown as a circle.
 */
export const noteHeight = ({ width, height }: Size) => {
  const { videoNoteBubbleRatio: ratio, videoNoteBubbleMaxSize: cap } = config;
  return bubbleCircleSize(Math.min(width, height), ratio, cap);
};

interface Room {
  availableWidth: number;
  viewportHeight: number;
  isMobile: boolean;
}

export const mediaHeight = (
  media: readonly BoxMedia[],
  room: Room,
  bounds: MediaBounds = config.mediaLayout,
) => {
  // Nothing to show takes no height, and the code below needs a first item.
  if (!media.length) return 0;
  const album = mediaGroupBox(media, { ...room, bounds });
  // Without an album box the first item alone decides the height.
  if (album) return album.height;
  const [{ width, height }] = media;
  return calculateMediaLayout({ sourceWidth: width, sourceHeight: height, ...room }, bounds).height;
};
