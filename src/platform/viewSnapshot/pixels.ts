import type { Size } from '@/lib/geometry';

export interface Pixels extends Size {
  /** Red, green, blue and alpha, the colours multiplied by it, row by row from the top. */
  data: Uint8Array;
}

/** The whole pixel of the screen on which a picture begins. A phone's places are just beside it at times. */
export const firstPixel = (at: number, pixelRatio: number) => Math.floor(at * pixelRatio + 0.05);

/**
 * Reads a raw snapshot: "width:height|" and then the pixels. Of a picture that was made smaller it
 * still names the view's size, so that one has to be given.
 */
export function parseRawSnapshot(file: Uint8Array, scaledTo?: Size): Pixels {
  const headerEnd = file.indexOf('|'.charCodeAt(0));
  const header = String.fromCharCode(...file.subarray(0, Math.max(0, headerEnd)));
  const [, w, h] = /^(\d+):(\d+)$/.exec(header) ?? [];
  if (!w || !h) throw new Error('Not a raw snapshot');
  const { width, height } = scaledTo ?? { width: Number(w), height: Number(h) };
  const start = headerEnd + 1;
  const data = file.subarray(start, start + width * height * 4);
  if (data.length < width * height * 4) throw new Error('The snapshot is cut off');
  return { width, height, data };
}

/** In pixels. Longer sides are more than many graphics chips take. */
const LONGEST_SIDE = 4096;

const isPositive = (value: number) => Number.isFinite(value) && value > 0;

/** The picture's size in pixels when it can't have the one that it has on the screen. */
export function captureSizeOptions({ width, height }: Size, pixelRatio: number): Size | undefined {
  if (![width, height, pixelRatio].every(isPositive)) return undefined;
  const longest = Math.max(width, height);
  if (longest * pixelRatio <= LONGEST_SIDE) return undefined;
  return {
    width: Math.round((width * LONGEST_SIDE) / longest),
    height: Math.max(1, Math.round((height * LONGEST_SIDE) / longest)),
  };
}
