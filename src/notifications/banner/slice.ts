import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

import { chatsActions } from '@/chats/slice';
import { chatKey, type ChatRef } from '@/store/chatKey';

/** What the banner at the top of the screen shows; a tap on it opens the chat. */
export interface InAppNotice extends ChatRef {
  /** The message's id; that of a scheduled message, negated. */
  id: number;
  fromName: string | null;
  avatarUrl: string | null;
  /** The sender, in one-to-one chats and groups. */
  fromId?: number;
  text: string | null;
  /** Only for scheduled messages. */
  icon?: 'clock' | 'alert-triangle';
}

interface InAppNotifyState {
  current: InAppNotice | null;
  soundEnabled: boolean;
}

const initialState: InAppNotifyState = { current: null, soundEnabled: true };

const slice = createSlice({
  name: 'inAppNotify',
  initialState,
  reducers: {
    show(state, { payload }: PayloadAction<InAppNotice>) {
      state.current = payload;
    },

    dismiss(state) {
      state.current = null;
    },

    setSoundEnabled(state, { payload }: PayloadAction<boolean>) {
      state.soundEnabled = payload;
    },
  },
  extraReducers: (builder) =>
    // Over the chat that it tells of, the banner would only hide the way back.
    builder.addCase(chatsActions.setFocused, (state, { payload }) => {
      const { current } = state;
      if (current && chatKey(current.chatId, current.chatType) === payload.key) {
        state.current = null;
      }
    }),
});

export const inAppNotifyActions = slice.actions;
export const inAppNotifyReducer = slice.reducer;
