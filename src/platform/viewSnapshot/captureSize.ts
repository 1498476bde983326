import type { Size } from '@/lib/geometry';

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
