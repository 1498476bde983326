import { warnBg } from '@/lib/warnBg';

import type { AppThunk, RootState } from './types';

let endings = 0;
const clearings: (() => void)[] = [];

/**
 * Stands beside whatever a module keeps of its user outside the store, and forgets it when they leave. One that fails
 * keeps none of the others from it.
 */
export const atLogout = (name: string, clear: () => void) => {
  clearings.push(() => {
    try {
      clear();
    } catch (error) {
      warnBg(`logout.${name}`, error);
    }
  });
};

/** From here on, replies that are still under way have nobody to go to. */
export const endSession = () => {
  endings += 1;
  for (const clear of clearings) clear();
};

/** For what has no store at hand: the function tells whether the session of this moment still lasts. */
export const untilLogout = () => {
  const marked = endings;
  return () => endings === marked;
};

/**
 * The store drops what a thunk dispatches too late. One that changes something else after a wait, say a
 * list of its module, the storage or the screen, takes `const stillSame = sessionMark(getState)` before
 * it and asks `stillSame()` after it. Signing in and a renewed token go on in the same session.
 */
export const sessionMark = (getState: () => RootState) => {
  const { userId } = getState().auth;
  const isSameSession = untilLogout();
  return () => isSameSession() && (userId === null || getState().auth.userId === userId);
};

const outliving = new WeakSet<AppThunk<unknown>>();

/** For the thunk that ends the session and tidies up after it. */
export const outlivesSession = <Result>(thunk: AppThunk<Result>) => {
  outliving.add(thunk);
  return thunk;
};

/** Whether what the thunk dispatches still counts. */
export const thunkMark = (thunk: AppThunk<unknown>, getState: () => RootState) =>
  outliving.has(thunk) ? () => true : sessionMark(getState);
