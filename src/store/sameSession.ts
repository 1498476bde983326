import type { RootState } from './types';

let endings = 0;

/** From here on, replies that are still under way have nobody to go to. */
export const endSession = () => {
  endings += 1;
};

/**
 * For a thunk that writes after a wait: `const stillSame = sessionMark(getState)` before it, and after
 * it `if (!stillSame()) return`. A renewed token is the same session; a logout or another user isn't.
 */
export const sessionMark = (getState: () => RootState) => {
  const { userId } = getState().auth;
  const marked = endings;
  return () => endings === marked && getState().auth.userId === userId;
};
