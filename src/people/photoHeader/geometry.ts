/** The photo block's height over its width. */
const PHOTO_RATIO = 1.35;
/** The block is never higher than this share of the box that it is shown in. */
const PHOTO_MAX_BOX_SHARE = 0.75;

const photoBlockHeight = (width: number, boxHeight: number) => {
  if (!(width > 0)) return 0;
  const height = width * PHOTO_RATIO;
  return Math.round(boxHeight > 0 ? Math.min(height, boxHeight * PHOTO_MAX_BOX_SHARE) : height);
};

/** In a low, wide box the photo stands in the middle of its block. */
const photoColumnWidth = (width: number, blockHeight: number) => {
  if (!(width > 0)) return 0;
  return Math.round(blockHeight > 0 ? Math.min(width, blockHeight / PHOTO_RATIO) : width);
};

/** Whether there is enough content to scroll the header up to its collapsed place. */
export const canHoldCollapsed = (contentHeight: number, boxHeight: number, range: number) =>
  contentHeight > 0 && boxHeight > 0 && contentHeight - boxHeight >= range - 1;

/** Where the header should rest: shut, with the photo open, or scrolled on past it. */
export type RestIntent = 'collapsed' | 'open' | 'body';

/** Which place an offset stands for. Collapsed, the header is scrolled up by `range`. */
export const restIntent = (y: number, range: number): RestIntent => {
  if (!Number.isFinite(y)) return 'collapsed';
  if (y <= Math.min(1, range / 2)) return 'open';
  if (y > 0 && y < range) return y < range / 2 ? 'open' : 'collapsed';
  return y <= range + 1 ? 'collapsed' : 'body';
};

/** Where a header that was let go between its two places has to go. */
export const snapTarget = (y: number, range: number) => {
  if (!Number.isFinite(y) || y <= 0 || y >= range) return null;
  return y < range / 2 ? 0 : range;
};

interface Size {
  width: number;
  height: number;
}

export const headerGeometry = (box: Size, heroVisible: number, contentWidth: number) => {
  const width = Math.min(box.width, contentWidth);
  const blockHeight = photoBlockHeight(width, box.height);
  const photoWidth = photoColumnWidth(width, blockHeight);
  return {
    blockHeight,
    photoWidth,
    /** From either side of the block to the photo. */
    inset: Math.max(0, Math.round((width - photoWidth) / 2)),
    range: Math.max(1, blockHeight - heroVisible),
  };
};

export type HeaderGeometry = ReturnType<typeof headerGeometry>;

/** 0 for the open photo, 1 for the collapsed header, which is also how photos come to one without any. */
export const shutAt = (y: number, range: number) => {
  'worklet';
  return range > 0 ? y / range : 1;
};

/** What takes touches: each step takes in the ones before. */
export const CLOSED = 0;
const BETWEEN = 1;
export const PAGES = 2;
export const ACTIONS = 3;

export const opennessAt = (shut: number) => {
  'worklet';
  if (shut > 0.85) return CLOSED;
  if (shut >= 0.5) return BETWEEN;
  return shut >= 0.35 ? PAGES : ACTIONS;
};
