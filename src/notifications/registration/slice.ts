/*
 * Keeps track of whether this device receives the user's pushes, whether that is still wanted but
 * not done, and which permission applies. Setting enabled either way ends the wait. A denial ends
 * it too, but leaves enabled as it was.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

type PushPermission = 'undetermined' | 'granted' | 'denied';

interface PushState {
  /** This device is registered for the user's pushes. */
  enabled: boolean;
  /** It isn't yet, but the user wants it. */
  pending: boolean;
  permission: PushPermission;
}

const initialState: PushState = { enabled: false, pending: false, permission: 'undetermined' };

const slice = createSlice({
  name: 'push',
  initialState,
  reducers: {
    setEnabled(state, { payload }: PayloadAction<boolean>) {
      state.enabled = payload;
      state.pending = false;
    },

    setPending(state, { payload }: PayloadAction<boolean>) {
      state.pending = payload;
    },

    setPermission(state, { payload }: PayloadAction<PushPermission>) {
      state.permission = payload;
      // With pending true, a payload of 'denied' turns it false, while 'granted' or 'undetermined'
      // lets the wait go on.
      if (payload === 'denied') state.pending = false;
    },
  },
});

export const pushActions = slice.actions;
export const pushReducer = slice.reducer;
