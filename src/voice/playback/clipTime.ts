import { createListeners } from '@/lib/listeners';

/** In seconds. */
export interface ClipTime {
  currentTime: number;
  duration: number;
}

const START: ClipTime = { currentTime: 0, duration: 0 };

/** Players report four times a second, but not to the millisecond. */
const PUBLISH_MS = 240;

/**
 * Where the held clip stands: every change for what is animated, and a few a second for what is drawn
 * again each time. Either record stays the same until its next change.
 */
export const createClipTime = () => {
  const ticks = createListeners();
  const progress = createListeners();
  let latest = START;
  let published = START;
  let publishedAt = 0;

  const publish = (time: ClipTime) => {
    published = time;
    publishedAt = Date.now();
    progress.tell();
  };

  return {
    getLatest: () => latest,
    getPublished: () => published,
    subscribeTicks: ticks.subscribe,
    subscribeProgress: progress.subscribe,

    report({ currentTime, duration }: ClipTime) {
      if (currentTime === latest.currentTime && duration === latest.duration) return;
      latest = { currentTime, duration };
      ticks.tell();
      const waited = Date.now() - publishedAt;
      if (waited >= PUBLISH_MS || waited < 0) publish(latest);
    },

    reset() {
      if (latest === START && published === START) return;
      latest = START;
      ticks.tell();
      publish(START);
    },
  };
};
