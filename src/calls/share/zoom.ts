/**
 * How a shared screen lies in its area. `x` and `y` are how far its middle is from that of the area; every
 * point is measured from there, too.
 */
import type { Point, Size } from '@/lib/geometry';
import { clamp } from '@/lib/numbers';

export interface ZoomState extends Point {
  scale: number;
}

const ZOOM_MIN = 1;
const ZOOM_MAX = 4;
const DOUBLE_TAP_SCALE = 2;
export const IDENTITY_ZOOM: ZoomState = { scale: 1, x: 0, y: 0 };

export const isZoomed = ({ scale }: ZoomState) => {
  'worklet';
  return scale > ZOOM_MIN;
};

/** The whole picture, as large as the area allows. One of unknown size takes all of it. */
export const containSize = (source: Size, viewport: Size): Size => {
  'worklet';
  const width = Math.max(0, viewport.width);
  const height = Math.max(0, viewport.height);
  if (source.width <= 0 || source.height <= 0 || !width || !height) return { width, height };
  const factor = Math.min(width / source.width, height / source.height);
  return { width: source.width * factor, height: source.height * factor };
};

/** How far the picture can be moved to either side before it would leave the area's edge. */
export const panBounds = ({ scale }: ZoomState, source: Size, viewport: Size): Point => {
  'worklet';
  const { width, height } = containSize(source, viewport);
  return {
    x: Math.max(0, (width * scale - viewport.width) / 2),
    y: Math.max(0, (height * scale - viewport.height) / 2),
  };
};

export const clampZoom = ({ scale, x, y }: ZoomState, source: Size, viewport: Size): ZoomState => {
  'worklet';
  const zoom = { scale: clamp(scale, ZOOM_MIN, ZOOM_MAX), x, y };
  const bounds = panBounds(zoom, source, viewport);
  return {
    scale: zoom.scale,
    x: clamp(x, -bounds.x, bounds.x),
    y: clamp(y, -bounds.y, bounds.y),
  };
};

/** The point of the picture that was held at `from` lies at `to` afterwards. */
export const zoomBetween = (
  zoom: ZoomState,
  from: Point,
  to: Point,
  scale: number,
  source: Size,
  viewport: Size,
): ZoomState => {
  'worklet';
  const next = clamp(scale, ZOOM_MIN, ZOOM_MAX);
  const factor = next / zoom.scale;
  const x = to.x - (from.x - zoom.x) * factor;
  const y = to.y - (from.y - zoom.y) * factor;
  return clampZoom({ scale: next, x, y }, source, viewport);
};

export const zoomAt = (
  zoom: ZoomState,
  focal: Point,
  scale: number,
  source: Size,
  viewport: Size,
) => {
  'worklet';
  return zoomBetween(zoom, focal, focal, scale, source, viewport);
};

export const panBy = (zoom: ZoomState, dx: number, dy: number, source: Size, viewport: Size) => {
  'worklet';
  return clampZoom({ scale: zoom.scale, x: zoom.x + dx, y: zoom.y + dy }, source, viewport);
};

export const toggleZoom = (zoom: ZoomState, focal: Point, source: Size, viewport: Size) => {
  'worklet';
  return isZoomed(zoom) ? IDENTITY_ZOOM : zoomAt(zoom, focal, DOUBLE_TAP_SCALE, source, viewport);
};
