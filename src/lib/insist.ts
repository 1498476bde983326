import { warnBg } from './warnBg';

const LONGEST_PAUSE_MS = 60_000;

/** Tries now, and after growing pauses until it has worked or isn't wanted any more. Waits for the first try. */
export const insist = async (
  tag: string,
  step: () => Promise<unknown>,
  isWanted: () => boolean,
  pauseMs = 1000,
): Promise<void> => {
  try {
    await step();
  } catch (error) {
    warnBg(tag, error);
    const again = () => {
      if (isWanted()) void insist(tag, step, isWanted, Math.min(2 * pauseMs, LONGEST_PAUSE_MS));
    };
    setTimeout(again, pauseMs);
  }
};
