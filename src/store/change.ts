import { confirmed, request, type SessionRequests } from '@/lib/request';

import type { AppThunk, RootState, Step } from './types';

const changeBy =
  (options: { needsStatus: boolean }) =>
  <T extends keyof SessionRequests>(
    type: T,
    fields: SessionRequests[T],
    ...steps: Step[]
  ): AppThunk<Promise<boolean>> =>
  async (dispatch) => {
    const { ok } = await request(type, fields, options);
    if (!ok) return false;
    for (const step of steps) await dispatch(step);
    return true;
  };

/**
 * Asks the server for a change. Once it is made, the steps follow, each after the one before; when it
 * is refused or nobody answers, nothing does. Tells whether it was made.
 */
export const change = changeBy({ needsStatus: false });

/** For changes that only a truthy `status` confirms. */
export const confirmedChange = changeBy(confirmed);

/**
 * The same for changes that can be looked up: after a lost answer, too, the steps load how things stand, and
 * `isMade` tells whether the server has made the change.
 */
export const lookedUpChange =
  <T extends keyof SessionRequests>(
    type: T,
    fields: SessionRequests[T],
    isMade: (state: RootState) => boolean,
    ...steps: Step[]
  ): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const { ok, refused } = await request(type, fields, confirmed);
    if (refused) return false;
    for (const step of steps) await dispatch(step);
    return ok || isMade(getState());
  };
