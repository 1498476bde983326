import type { SystemCallEvent } from './callScreen.types';

type Listener = (event: SystemCallEvent) => void;

/** A call may be answered or refused before the app listens: what comes early is kept for the first listener. */
export const keepEvents = () => {
  let listener: Listener | null = null;
  let early: SystemCallEvent[] = [];
  return {
    tell(event: SystemCallEvent) {
      if (listener) listener(event);
      else early.push(event);
    },
    listen(next: Listener) {
      const missed = early;
      early = [];
      listener = next;
      missed.forEach(next);
    },
  };
};
