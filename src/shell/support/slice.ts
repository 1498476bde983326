import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

interface SupportState {
  /** Missing until the server was asked; null when it has no support bot. */
  botId?: number | null;
}

const initialState: SupportState = {};

const slice = createSlice({
  name: 'support',
  initialState,
  reducers: {
    botIdReceived(state, { payload }: PayloadAction<number | null>) {
      state.botId = payload;
    },
  },
});

export const supportActions = slice.actions;
export const supportReducer = slice.reducer;
