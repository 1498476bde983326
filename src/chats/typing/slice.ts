import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

import type { ChatKey } from '@/store/chatKey';

/** The server never says that somebody stopped, so each mark lives this long after the last report. */
const TYPING_TTL_MS = 4000;

interface Typist {
  /** A one-to-one chat goes by the typing user's id. */
  chatKey: ChatKey;
  userId: number;
}

export interface TypingState {
  /** When each user's mark expires, in milliseconds; only chats where somebody types. */
  byChat: Partial<Record<ChatKey, Record<number, number>>>;
}

const initialState: TypingState = { byChat: {} };

const removeMarks = (
  byChat: TypingState['byChat'],
  chatKey: ChatKey,
  isOver: (userId: number, expiry: number) => boolean,
) => {
  const marks = byChat[chatKey];
  if (!marks) return;
  for (const id of Object.keys(marks).map(Number)) if (isOver(id, marks[id])) delete marks[id];
  if (!Object.keys(marks).length) delete byChat[chatKey];
};

const slice = createSlice({
  name: 'typing',
  initialState,
  reducers: {
    setTyping({ byChat }, { payload: { chatKey, userId } }: PayloadAction<Typist>) {
      (byChat[chatKey] ??= {})[userId] = Date.now() + TYPING_TTL_MS;
    },

    clearTyping({ byChat }, { payload: { chatKey, userId } }: PayloadAction<Typist>) {
      removeMarks(byChat, chatKey, (id) => id === userId);
    },

    /** Removes the marks that expire no later than this time. */
    prune({ byChat }, { payload: time }: PayloadAction<number>) {
      for (const chatKey of Object.keys(byChat) as ChatKey[]) {
        removeMarks(byChat, chatKey, (id, expiry) => expiry <= time);
      }
    },
  },
});

export const typingActions = slice.actions;
export const typingReducer = slice.reducer;
