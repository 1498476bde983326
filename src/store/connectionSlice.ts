/*
 * Holds the connection's status in the store, starting at `idle` and replaced whole by whatever is
 * dispatched; no order of statuses is enforced.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

import type { RootState } from './types';

/** Only "connected" means that a request can be sent now. */
export type ConnectionStatus = 'idle' | 'connecting' | 'connected' | 'disconnected' | 'error';

interface ConnectionState {
  status: ConnectionStatus;
}

const initialState: ConnectionState = { status: 'idle' };

const slice = createSlice({
  name: 'connection',
  initialState,
  reducers: {
    setStatus(state, { payload }: PayloadAction<ConnectionStatus>) {
      state.status = payload;
    },
  },
});

export const connectionActions = slice.actions;
export const connectionReducer = slice.reducer;

/**
 * Gives a boolean, so a change from `connecting` to `error` redraws no subscriber.
 */
export const selectIsConnected = ({ connection }: RootState) => connection.status === 'connected';
