import { useCallback, useRef, useState } from 'react';

import { useAppDispatch } from './hooks';
import type { AppThunk } from './types';

export interface Asked<Answer> {
  /** Null when it failed. */
  answer: Answer | null;
  /** As an `Outcome` has it. */
  decided: boolean;
}

/**
 * An answer of the server that a view asks for until it is decided, with `keepTrying(reload)`. A failure leaves the
 * last one standing; `ask` keeps its identity.
 */
export const useAnswer = <Answer>(ask: () => AppThunk<Promise<Asked<Answer>>>) => {
  const dispatch = useAppDispatch();
  const [answer, setAnswer] = useState<Answer | null>(null);
  const [hasFailed, setFailed] = useState(false);
  const asked = useRef(0);
  const shown = useRef(0);

  const reload = useCallback(async () => {
    const turn = ++asked.current;
    const { answer: received, decided } = await dispatch(ask());
    // What was asked for later knows more, whichever comes first.
    if (turn < shown.current) return true;
    setFailed(!received);
    if (!received) return decided;
    shown.current = turn;
    setAnswer(received);
    return true;
  }, [dispatch, ask]);
  return { answer, hasFailed, reload, forgetFailure: () => setFailed(false) };
};
