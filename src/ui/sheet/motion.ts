import { clamp } from '@/lib/numbers';

const SHEET_OPEN_MS = 200;
const SHEET_CLOSE_MS = 180;
/** How far the finger moves down before it drags the sheet. */
export const SHEET_DRAG_ACTIVATION = 8;

const FLING_DOWN = 800;
const FLING_UP = -400;

/** Dragged things return to rest with it. */
export const SPRING_BACK = { damping: 18, stiffness: 220, mass: 1 };
export const CAPTURE_REVEAL_MS = 160;

export const sheetTimings = (reducedMotion: boolean) =>
  reducedMotion
    ? { open: 80, close: 60, morph: 0 }
    : { open: SHEET_OPEN_MS, close: SHEET_CLOSE_MS, morph: SHEET_OPEN_MS };

/** In a browser the first frame may be from before the start: things would jump the wrong way. */
export function slowingDown(time: number) {
  'worklet';
  return 1 - (1 - Math.max(0, time)) ** 3;
}

/** The sheet follows the finger down and resists it up. */
export function sheetDragOffset(translationY: number) {
  'worklet';
  return translationY > 0 ? translationY : translationY * 0.15;
}

export function shouldDismissSheet(offset: number, velocityY: number, height: number) {
  'worklet';
  if (height <= 0 || offset <= 0) return false;
  if (velocityY >= FLING_DOWN) return true;
  if (velocityY <= FLING_UP) return false;
  return offset >= height * 0.4;
}

export function sheetBackdropOpacity(progress: number, drag: number, height: number) {
  'worklet';
  return height > 0 ? progress * (1 - clamp(drag / height, 0, 1)) : progress;
}
