import type { Rect, Size } from '@/lib/geometry';

/** A playing video note grows, and the conversation scrolls to where the whole circle fits. */

/** The free band of the window, from the header's bottom edge to the composer's top one. */
export interface GrowBounds {
  headerBottom: number;
  composerTop: number;
}

/** Between the grown circle and what is around it. */
export const GROW_MARGIN = 12;

/** At rest. */
export const bubbleCircleSize = (width: number, ratio: number, cap: number) =>
  width > 0 ? Math.round(Math.min(width * ratio, cap)) : 0;

export const grownDiameter = (
  window: Pick<Size, 'width'>,
  { headerBottom, composerTop }: GrowBounds,
  ratio: number,
  cap: number,
  margin: number,
) => {
  const freeWidth = window.width - 2 * margin;
  const freeHeight = composerTop - headerBottom - 2 * margin;
  return Math.max(0, Math.min(window.width * ratio, cap, freeHeight, freeWidth));
};

interface Growth {
  row: Pick<Rect, 'y' | 'height'>;
  bounds: GrowBounds;
  isLastRow: boolean;
  scrollOffset: number;
  margin: number;
  grown: number;
}

/** How far the list has to go, away from the newest message; null when it stays. */
export const growScroll = ({
  row,
  bounds: { headerBottom, composerTop },
  isLastRow,
  scrollOffset,
  margin,
  grown,
}: Growth): number | null => {
  if (isLastRow) {
    const isHidden = row.y + row.height > composerTop;
    return isHidden ? -scrollOffset : null;
  }

  const half = grown / 2;
  const middle = (headerBottom + composerTop) / 2;
  const centre = Math.max(
    headerBottom + margin + half,
    Math.min(middle, composerTop - margin - half),
  );
  // The row keeps its bottom edge, so its centre goes up while it grows.
  const rise = (grown - row.height) / 2;
  return centre - (row.y + row.height / 2) + rise;
};
