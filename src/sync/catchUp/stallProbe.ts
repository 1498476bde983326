import { AppState } from 'react-native';

const STALL_TICK_MS = 100;
const STALL_PROBE_MAX_TICKS = 300;

/** How much too late the latest of the regular ticks came. */
export const worstStall = (timestamps: readonly number[], tick = STALL_TICK_MS) =>
  timestamps.slice(1).reduce((worst, at, i) => Math.max(worst, at - timestamps[i] - tick), 0);

/** Measures for how long the app couldn't react. Returns how to stop and read the result. */
export const startStallProbe = () => {
  const timestamps = [Date.now()];
  let stayedActive = true;
  let stallCapped = false;
  const listener = AppState.addEventListener('change', (state) => {
    if (state !== 'active') stayedActive = false;
  });
  const interval = setInterval(() => {
    timestamps.push(Date.now());
    if (timestamps.length < STALL_PROBE_MAX_TICKS) return;
    stallCapped = true;
    clearInterval(interval);
  }, STALL_TICK_MS);

  return () => {
    clearInterval(interval);
    listener.remove();
    return { stallMs: Math.round(worstStall(timestamps)), stayedActive, stallCapped };
  };
};
