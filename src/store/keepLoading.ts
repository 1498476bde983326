import { keepTrying } from '@/lib/keepTrying';

import { selectIsConnected } from './connectionSlice';
import { sessionMark } from './sameSession';
import type { AppThunk } from './types';

/**
 * Loads until the server has answered, which `loading` tells. Ends with the connection: over a new one, whatever
 * is open asks by itself.
 */
export const keepLoading =
  (loading: AppThunk<Promise<boolean>>): AppThunk =>
  (dispatch, getState) => {
    const isSameSession = sessionMark(getState);
    const isOver = () => !isSameSession() || !selectIsConnected(getState());
    keepTrying(async () => (await dispatch(loading)) || isOver());
  };
