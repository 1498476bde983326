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
    const timer = setTimeout(() => dispatch(typingActions.prune()), delay);
    return () => clearTimeout(timer);
  }, [dispatch, expiry]);
};
