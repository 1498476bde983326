import { useCallback, useRef, useState } from 'react';

import { useAppDispatch } from './hooks';
import type { AppThunk } from './types';

/**
 * An answer of the server that a view asks for again and again, with `keepTrying(reload)`. A failure leaves the
 * last one standing; `ask` keeps its identity, and gives null when it fails.
 */
export const useAnswer = <Answer>(ask: () => AppThunk<Promise<Answer | null>>) => {
  const dispatch = useAppDispatch();
  const [answer, setAnswer] = useState<Answer | null>(null);
  const [hasFailed, setFailed] = useState(false);
  const asked = useRef(0);
  const shown = useRef(0);

  const reload = useCallback(async () => {
    const turn = ++asked.current;
    const received = await dispatch(ask());
    // What was asked for later knows more, whichever comes first.
    if (turn < shown.current) return true;
    setFailed(!received);
    if (!received) return false;
    shown.current = turn;
    setAnswer(received);
    return true;
  }, [dispatch, ask]);
  return { answer, hasFailed, reload };
};
