/** Where the small window of a call may rest: in the corners of its area. All measures in points. */
import type { Point } from '@/lib/geometry';

export type Corner = 'tl' | 'tr' | 'bl' | 'br';

export interface CornerGeometry {
  /** Of the area. */
  width: number;
  height: number;
  windowWidth: number;
  windowHeight: number;
  /** Between the window and the edges of its area. */
  inset: number;
}

const CORNERS: readonly Corner[] = ['tl', 'tr', 'bl', 'br'];

/** The upper left point of the window. In an area too small for it all corners are one. */
export const cornerPosition = (corner: Corner, geometry: CornerGeometry): Point => {
  'worklet';
  const { width, height, windowWidth, windowHeight, inset } = geometry;
  const isLeft = corner === 'tl' || corner === 'bl';
  const isTop = corner === 'tl' || corner === 'tr';
  return {
    x: isLeft ? inset : Math.max(inset, width - windowWidth - inset),
    y: isTop ? inset : Math.max(inset, height - windowHeight - inset),
  };
};

export const nearestCorner = ({ x, y }: Point, geometry: CornerGeometry): Corner => {
  'worklet';
  let nearest: Corner = 'tr';
  let least = Infinity;
  for (const corner of CORNERS) {
    const place = cornerPosition(corner, geometry);
    const distance = (x - place.x) ** 2 + (y - place.y) ** 2;
    if (distance < least) {
      least = distance;
      nearest = corner;
    }
  }
  return nearest;
};

/** Keeps a dragged window within its area. */
export const withinArea = ({ x, y }: Point, geometry: CornerGeometry): Point => {
  'worklet';
  const first = cornerPosition('tl', geometry);
  const last = cornerPosition('br', geometry);
  return {
    x: Math.min(Math.max(x, first.x), last.x),
    y: Math.min(Math.max(y, first.y), last.y),
  };
};
