import { configureStore, type Middleware } from '@reduxjs/toolkit';

import { keepFacts } from './load';
import { rootReducer } from './rootReducer';
import { thunkMark } from './sameSession';
import type { AppDispatch, AppThunk, RootState, Step } from './types';

const isThunk = (step: unknown): step is AppThunk<unknown> => typeof step === 'function';

/** Runs thunks. What one dispatches after its user has logged out is for nobody. */
const runThunks: Middleware<AppDispatch, RootState, AppDispatch> =
  ({ dispatch, getState }) =>
  (next) =>
  (step) => {
    if (!isThunk(step)) return next(step);
    const isWanted = thunkMark(step, getState);
    return step((inner: Step) => (isWanted() ? dispatch(inner) : undefined), getState);
  };

/** A store of its own for a test; the app has the one below. */
export const createStore = () =>
  configureStore({
    reducer: rootReducer,
    // The checks walk the whole state after every action, which a store with thousands of chats can't afford.
    middleware: (defaults) =>
      defaults({ thunk: false, serializableCheck: false, immutableCheck: false })
        .concat(runThunks)
        .concat(keepFacts),
  });

export const store = createStore();
