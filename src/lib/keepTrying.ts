import { warnBg } from './warnBg';

/** Tests shorten them. The rarest are for what may never work: a refusal for reasons that nobody understands. */
export const pauses = { firstMs: 1000, longestMs: 30_000, rarestMs: 600_000 };

/**
 * Repeats an attempt, with growing pauses, until it has worked. Returns how to stop, for whoever needs it no
 * more: a closed screen, a lost connection. An attempt under way then learns it from `isWanted`.
 */
export const keepTrying = (attempt: (isWanted: () => boolean) => Promise<boolean | undefined>) => {
  let hasStopped = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const tryNow = async (pauseMs: number) => {
    const hasWorked = await attempt(() => !hasStopped);
    if (hasWorked || hasStopped) return;
    timer = setTimeout(() => void tryNow(Math.min(2 * pauseMs, pauses.longestMs)), pauseMs);
  };
  void tryNow(pauses.firstMs);
  return () => {
    hasStopped = true;
    clearTimeout(timer);
  };
};

/** The same for a step that fails by throwing, for as long as `isWanted` says. Waits for the first attempt. */
export const insist = (tag: string, step: () => Promise<unknown>, isWanted: () => boolean) =>
  new Promise<void>((hasTried) => {
    keepTrying(async () => {
      try {
        if (isWanted()) await step();
        return true;
      } catch (error) {
        warnBg(tag, error);
        return false;
      } finally {
        hasTried();
      }
    });
  });
