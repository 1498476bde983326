import { isEqual } from '@/lib/isEqual';
import { keepTrying, pauses } from '@/lib/keepTrying';
import { EMIT_TIMEOUT_MS } from '@/lib/messenger';

import { selectIsConnected } from './connectionSlice';
import { sessionMark } from './sameSession';
import type { AppThunk } from './types';

/** Asks the server once, and tells whether it has decided, as `Outcome.decided` has it. */
type Question<Args extends unknown[]> = (...args: Args) => AppThunk<Promise<boolean>>;

interface Asked {
  question: unknown;
  args: unknown[];
  /** Hears whether the server has decided. */
  onEnd: (isDecided: boolean) => void;
  stop?: () => void;
}

const undecided = new Set<Asked>();

/** Each thing is asked for by one alone: the latest, who tells those before. */
const takeOver = (question: unknown, args: unknown[]) => {
  for (const asked of undecided) {
    if (asked.question !== question || !isEqual(asked.args, args)) continue;
    asked.stop?.();
    undecided.delete(asked);
    return asked;
  }
};

/**
 * For what the app can't do without: asks until the server has decided, however often it is silent or refuses for
 * the moment. Ends with the connection, since over a new one everything is asked for anew. Resolves to whether it
 * was decided, and doesn't keep anybody waiting for longer than silence would.
 *
 *     export const loadDrafts = needed(() => async (dispatch) => { …; return decided; });
 */
export const needed =
  <Args extends unknown[]>(question: Question<Args>): Question<Args> =>
  (...args) =>
  (dispatch, getState) =>
    new Promise((resolve) => {
      const isSameSession = sessionMark(getState);
      const isOver = () => !isSameSession() || !selectIsConnected(getState());
      const patience = setTimeout(resolve, EMIT_TIMEOUT_MS, false);
      const earlier = takeOver(question, args);
      const asked: Asked = {
        question,
        args,
        onEnd(isDecided) {
          clearTimeout(patience);
          undecided.delete(asked);
          resolve(isDecided);
          earlier?.onEnd(isDecided);
        },
      };
      undecided.add(asked);
      asked.stop = keepTrying(async () => {
        const isDecided = !!(await dispatch(question(...args)));
        const isDone = isDecided || isOver();
        if (isDone) asked.onEnd(isDecided);
        return isDone;
      }, pauses.rarestMs);
    });
