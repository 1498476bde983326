/** Sizes and times while a video note is recorded and looked through. */
import { clamp } from '@/lib/numbers';

const CIRCLE_RATIO = 0.85;

export const captureCircleSize = (width: number) =>
  width > 0 ? Math.round(width * CIRCLE_RATIO) : 0;

/** The middles of equal slices of the clip. */
export const filmstripTimesMs = (durationMs: number, frames: number) => {
  const count = Math.floor(frames);
  if (durationMs <= 0 || count < 1) return [];
  const slice = durationMs / count;
  return Array.from({ length: count }, (_, i) => Math.round(slice * i + slice / 2));
};

export const scrubTimeMs = (x: number, width: number, durationMs: number) => {
  'worklet';
  if (width <= 0 || durationMs <= 0) return 0;
  return Math.round(clamp(x / width, 0, 1) * durationMs);
};

/** The clock ticks more often than it has to be drawn: once a second, and at the limit. */
export const shouldPublishElapsed = (publishedMs: number, nowMs: number, limitMs: number) =>
  Math.floor(nowMs / 1000) !== Math.floor(publishedMs / 1000) ||
  (nowMs >= limitMs && publishedMs < limitMs);

/** "1:05,42". */
export const formatCaptureElapsed = (elapsedMs: number) => {
  const ms = Number.isFinite(elapsedMs) ? Math.max(0, elapsedMs) : 0;
  const seconds = Math.floor(ms / 1000);
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  const hundredths = Math.floor((ms % 1000) / 10);
  return `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)},${twoDigits(hundredths)}`;
};
