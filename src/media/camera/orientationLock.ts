import { warnBg } from '@/lib/warnBg';
import { currentOrientation, lockOrientation, restoreDeclaredPolicy } from '@/platform/orientation';

let chain = Promise.resolve();
let generation = 0;
let isLocked = false;

/** One after another, and only the latest counts: a slow lock can't outlast the release that came after it. */
const queue = (tag: string, step: () => Promise<void>) => {
  const own = ++generation;
  chain = chain.then(async () => {
    if (own === generation) await step().catch((error) => warnBg(tag, error));
  });
  return chain;
};

/** Holds the screen as it is now, while something is recorded. Never fails. */
export const lockToCurrentOrientation = () =>
  queue('orientation.lock', async () => {
    const orientation = await currentOrientation();
    if (!orientation) return;
    await lockOrientation(orientation);
    isLocked = true;
  });

/** Never fails; what didn't work is tried again by the next release. */
export const releaseOrientationLock = () =>
  queue('orientation.unlock', async () => {
    if (!isLocked) return;
    await restoreDeclaredPolicy();
    isLocked = false;
  });
