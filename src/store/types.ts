import type { UnknownAction } from '@reduxjs/toolkit';

import type { rootReducer } from './rootReducer';

export type RootState = ReturnType<typeof rootReducer>;

/** Something to dispatch: a fact, or work that leads to some. */
export type Step = UnknownAction | AppThunk<unknown>;

export interface AppDispatch {
  <Result>(thunk: AppThunk<Result>): Result;
  (step: Step): unknown;
}

/** What a thunk is given. Once its session is over, nothing that it dispatches is run or gives a result. */
export interface SessionDispatch {
  <Result>(thunk: AppThunk<Result>): Result | undefined;
  (step: Step): unknown;
}

export type AppThunk<Result = void> = (
  dispatch: SessionDispatch,
  getState: () => RootState,
) => Result;

export interface AppStore {
  getState(): RootState;
  dispatch: AppDispatch;
  subscribe(listener: () => void): () => void;
}
