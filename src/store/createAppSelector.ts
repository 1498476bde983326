import { createSelectorCreator, lruMemoize } from '@reduxjs/toolkit';

import { isEqual } from '@/lib/isEqual';

import type { RootState } from './types';

/**
 * For selectors that build something. Each remembers its last result: it works only when an input has
 * changed, and what comes out equal stays the same object, so that nothing is drawn again.
 */
export const createAppSelector = createSelectorCreator({
  memoize: lruMemoize,
  memoizeOptions: { resultEqualityCheck: isEqual },
  argsMemoize: lruMemoize,
}).withTypes<RootState>();
