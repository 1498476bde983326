import { useEffect } from 'react';

import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { selectNextTypingExpiry } from './selectors';
import { typingActions } from './slice';

/** Lets the timer fire after the mark that set it has expired, never just before. */
const MARGIN_MS = 50;

/** Removes typing marks as they expire, for as long as the view that calls it is there. */
export const useTypingSweep = () => {
  const dispatch = useAppDispatch();
  const expiry = useAppSelector(selectNextTypingExpiry);
  useEffect(() => {
    if (expiry === null) return;
    const delay = Math.max(0, expiry - Date.now()) + MARGIN_MS;
    // Not the clock's word: put back meanwhile, it would let the mark stay for ever.
    const timer = setTimeout(() => dispatch(typingActions.prune(expiry)), delay);
    return () => clearTimeout(timer);
  }, [dispatch, expiry]);
};
