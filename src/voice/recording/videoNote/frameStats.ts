/** How evenly the frames came while a video note was recorded. In milliseconds. */
interface FrameStats {
  frames: number;
  sumMs: number;
  maxMs: number;
  /** 0 before the first. */
  minMs: number;
  over33: number;
  over100: number;
}

const STALL_MS = 33;
const FREEZE_MS = 100;
/** After such a pause the app was away. */
const GAP_MS = 1000;
const MIN_TAKE_MS = 1000;
const MIN_FRAMES = 5;

export const emptyFrameStats = (): FrameStats => {
  'worklet';
  return { frames: 0, sumMs: 0, maxMs: 0, minMs: 0, over33: 0, over100: 0 };
};

/** With one more interval between two frames. */
export const accumulateFrame = (stats: FrameStats, ms: number): FrameStats => {
  'worklet';
  if (!(ms > 0 && ms <= GAP_MS)) return stats;
  const { frames, sumMs, maxMs, minMs, over33, over100 } = stats;
  return {
    frames: frames + 1,
    sumMs: sumMs + ms,
    maxMs: Math.max(maxMs, ms),
    minMs: minMs === 0 ? ms : Math.min(minMs, ms),
    over33: over33 + (ms > STALL_MS ? 1 : 0),
    over100: over100 + (ms > FREEZE_MS ? 1 : 0),
  };
};

const toTenths = (value: number) => Math.round(value * 10) / 10;

/** Nothing for a take that is too short to tell anything. */
export const summarizeFrameStats = (stats: FrameStats, takeMs: number) => {
  const { frames, sumMs, maxMs, minMs, over33, over100 } = stats;
  if (frames < MIN_FRAMES || takeMs < MIN_TAKE_MS) return null;
  return {
    takeMs: Math.round(takeMs),
    frames,
    avgMs: toTenths(sumMs / frames),
    maxMs: Math.round(maxMs),
    minMs: toTenths(minMs),
    over33,
    over100,
  };
};
