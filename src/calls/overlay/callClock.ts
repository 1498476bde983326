import { createListeners } from '@/lib/listeners';

import { callTimeText } from './callTexts';

const TICK_MS = 1000;

/** Outside the views, so that each second redraws a text and not the call. */
export const createCallClock = () => {
  const { subscribe, tell } = createListeners();
  let text = '';
  const show = (next: string) => {
    text = next;
    tell();
  };

  return {
    subscribe,
    /** Empty while it stands still. */
    get: () => text,
    /** From zero. Returns how to stop. */
    run() {
      const startedAt = Date.now();
      const tick = () => show(callTimeText(Date.now() - startedAt));
      tick();
      const timer = setInterval(tick, TICK_MS);
      return () => {
        clearInterval(timer);
        show('');
      };
    },
  };
};

export type CallClock = ReturnType<typeof createCallClock>;
