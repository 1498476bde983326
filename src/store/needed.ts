import { isEqual } from '@/lib/isEqual';
import { pauses } from '@/lib/keepTrying';
import { EMIT_TIMEOUT_MS } from '@/lib/messenger';

import { selectIsConnected } from './connectionSlice';
import { sessionMark } from './sameSession';
import type { AppThunk } from './types';

/** Asks the server once, and tells whether it has decided, as `Outcome.decided` has it. */
type Question<Args extends unknown[]> = (...args: Args) => AppThunk<Promise<boolean>>;

interface Asked {
  question: unknown;
  args: unknown[];
  /** Before the next attempt. */
  pauseMs: number;
  timer?: ReturnType<typeof setTimeout>;
  /** Hears whether the server has decided. */
  onEnd: (isDecided: boolean) => void;
}

const undecided = new Set<Asked>();

/** Each thing is asked for by one alone: the latest, who tells those before. */
const takeOver = (question: unknown, args: unknown[]) => {
  for (const asked of undecided) {
    if (asked.question !== question || !isEqual(asked.args, args)) continue;
    clearTimeout(asked.timer);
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
      let earlier = takeOver(question, args);
      const patience = setTimeout(() => {
        // Nor does anybody wait any longer who asked before.
        earlier = undefined;
        resolve(false);
      }, EMIT_TIMEOUT_MS);
      const asked: Asked = {
        question,
        args,
        // What is asked for with every message, say, would otherwise never come to longer pauses.
        pauseMs: Math.min(earlier?.pauseMs ?? pauses.firstMs, pauses.longestMs),
        onEnd(isDecided) {
          clearTimeout(patience);
          undecided.delete(asked);
          resolve(isDecided);
          earlier?.onEnd(isDecided);
        },
      };
      undecided.add(asked);
      const ask = async () => {
        const isDecided = !!(await dispatch(question(...args)));
        if (isDecided || isOver()) asked.onEnd(isDecided);
        if (!undecided.has(asked)) return;
        asked.timer = setTimeout(() => void ask(), asked.pauseMs);
        asked.pauseMs = Math.min(2 * asked.pauseMs, pauses.rarestMs);
      };
      void ask();
    });
