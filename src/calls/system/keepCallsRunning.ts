import { keepRunning } from '@/platform/calls/keepRunning';
import type { CallNeed } from '@/platform/calls/keepRunning.types';
import type { AppStore, RootState } from '@/store/types';

/** The server may still have to hear that the call is over. */
const AFTERWARDS_MS = 15_000;

const needOf = ({ calls: { current } }: RootState): CallNeed => {
  if (!current || current.phase === 'ended') return 'nothing';
  return current.phase === 'incoming' ? 'timers' : 'timers and media';
};

/** For all that a call does by the clock: heartbeats, repeated answers and leaves, the connection's own pings. */
export const keepCallsRunning = (store: AppStore) => {
  let need: CallNeed = 'nothing';
  let rest: ReturnType<typeof setTimeout> | undefined;
  store.subscribe(() => {
    const next = needOf(store.getState());
    if (next === need) return;
    need = next;
    clearTimeout(rest);
    keepRunning(next === 'nothing' ? 'timers' : next);
    if (next === 'nothing') rest = setTimeout(() => keepRunning('nothing'), AFTERWARDS_MS);
  });
};
