import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

type PushPermission = 'undetermined' | 'granted' | 'denied';

interface PushState {
  /** This device is registered for the user's pushes. */
  enabled: boolean;
  permission: PushPermission;
}

const initialState: PushState = { enabled: false, permission: 'undetermined' };

const slice = createSlice({
  name: 'push',
  initialState,
  reducers: {
    setEnabled(state, { payload }: PayloadAction<boolean>) {
      state.enabled = payload;
    },

    setPermission(state, { payload }: PayloadAction<PushPermission>) {
      state.permission = payload;
    },
  },
});

export const pushActions = slice.actions;
export const pushReducer = slice.reducer;
