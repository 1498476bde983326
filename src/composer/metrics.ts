/** Sizes that the composer shares with whatever lies over it or looks like it. */
import { clamp } from '@/lib/numbers';

export const RECORD_BUTTON_SIZE = 40;

/** From here it grows while it records: from its middle, it would be cut off at the screen's corner. */
export const RECORD_BUTTON_ORIGIN = '80% 70%';

/** The arrow's weight lies to the lower left of its box. */
export const SEND_GLYPH_NUDGE = { transform: [{ translateX: -1 }, { translateY: 1 }] };

export const composerInputMetrics = (textScale: number, screenHeight = Infinity) => {
  const lineHeight = Math.round(20 * textScale);
  const minH = lineHeight + 20;
  const maxH = Math.max(minH, Math.min(4 * lineHeight + 24, Math.round(screenHeight * 0.35)));
  return { lineHeight, minH, maxH };
};

/** The room that the system's bar needs goes as the keyboard comes (`progress` from 0 to 1). */
export const composerBottomPad = (base: number, inset: number, progress: number) => {
  'worklet';
  return base + inset * (1 - clamp(progress, 0, 1));
};

/** How far what lies over the composer moves, to stay level with its lower edge. */
export const captureChromeOffset = (
  base: number,
  inset: number,
  keyboardShift: number,
  progress: number,
) => {
  'worklet';
  return keyboardShift - composerBottomPad(base, inset, progress);
};
