import { trimMedia } from '@/platform/clips/trimMedia';

import type { RecordedClip } from '../takes';

export const MIN_TRIM_MS = 500;

/** Since the start of the clip. */
export interface TrimWindow {
  startMs: number;
  endMs: number;
}

const within = (value: number, max: number, otherwise: number) =>
  Number.isFinite(value) ? Math.min(Math.max(value, 0), max) : otherwise;

/** A window inside the clip, and at least as long as the shortest one where the clip allows. */
export const clampTrimWindow = (
  start: number,
  end: number,
  clipMs: number,
  shortest = MIN_TRIM_MS,
): TrimWindow => {
  const durationMs = within(clipMs, Infinity, 0);
  const edges = [within(start, durationMs, 0), within(end, durationMs, durationMs)];
  const startMs = Math.min(...edges);
  const endMs = Math.max(...edges);
  if (endMs - startMs >= shortest) return { startMs, endMs };
  const stretched = Math.min(durationMs, startMs + shortest);
  return { startMs: Math.max(0, Math.min(startMs, stretched - shortest)), endMs: stretched };
};

export const isFullClip = ({ startMs, endMs }: TrimWindow, durationMs: number) =>
  startMs <= 0 && endMs >= durationMs;

/** The bars that the window touches. */
export const sliceWaveform = (
  bars: readonly number[],
  startMs: number,
  endMs: number,
  durationMs: number,
) => {
  if (!bars.length || durationMs <= 0) return [];
  const first = Math.floor((startMs / durationMs) * bars.length);
  const last = Math.ceil((endMs / durationMs) * bars.length);
  return bars.slice(first, Math.max(first + 1, last));
};

/** Fails when it can't cut; the clip's own file stays in any case. */
export const trimClip = async (clip: RecordedClip, window: TrimWindow) => {
  if (isFullClip(window, clip.durationMs)) return clip;
  const { startMs, endMs } = clampTrimWindow(window.startMs, window.endMs, clip.durationMs);
  const { uri, durationMs, size } = await trimMedia(clip.uri, startMs, endMs, clip.kind);
  return {
    ...clip,
    uri,
    durationMs: Math.round(durationMs || endMs - startMs),
    size: size || clip.size,
    waveform: clip.waveform && sliceWaveform(clip.waveform, startMs, endMs, clip.durationMs),
  };
};
