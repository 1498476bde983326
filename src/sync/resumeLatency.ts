/** How soon after a return to the app the user can switch tabs, measured once per return. */
import { capturePerf } from '@/lib/clientLog';

/** A later press has nothing to do with the return any more. */
const RESUME_WINDOW_MS = 15_000;

let mark: { at: number; reported: boolean } | null = null;

export const markResume = (at: number) => {
  mark = { at, reported: false };
};

/** The time since the return in milliseconds; null when there is none to report. */
const takeResumeLatency = (now: number) => {
  if (!mark || mark.reported) return null;
  const elapsed = now - mark.at;
  if (elapsed < 0 || elapsed > RESUME_WINDOW_MS) {
    mark = null;
    return null;
  }
  mark.reported = true;
  return elapsed;
};

/** For every press of a tab. */
export const reportTabPressLatency = () => {
  const pressedAt = Date.now();
  const sinceResumeMs = takeResumeLatency(pressedAt);
  if (sinceResumeMs === null) return;
  requestAnimationFrame(() => {
    const frameAfterHandlerMs = Date.now() - pressedAt;
    capturePerf('tab-press-after-resume', { sinceResumeMs, frameAfterHandlerMs });
  });
};
