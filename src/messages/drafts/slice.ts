import { createSlice, original, type PayloadAction } from '@reduxjs/toolkit';

import { isEqual } from '@/lib/isEqual';
import { asListOf, asNumber, asRecord, asText } from '@/lib/readers';
import { chatFields, chatKey, type ChatKey, type ChatRef } from '@/store/chatKey';

import type { Mention } from '../types';

/** The unsent text of a chat; an empty one stands for none. */
export interface Draft {
  text: string;
  /** Milliseconds, by the clock of the device on which it was written. */
  date: number;
  /** Of people without a handle; only the device on which it was written knows them. */
  mentions?: Mention[];
}

export type WireDraft = ChatRef & Omit<Draft, 'mentions'>;

interface DraftsState {
  byChat: Partial<Record<ChatKey, Draft>>;
}

const initialState: DraftsState = { byChat: {} };

const asDraft = asRecord({ ...chatFields, text: asText, date: asNumber });
export const asDrafts = asListOf(asDraft);

const slice = createSlice({
  name: 'drafts',
  initialState,
  reducers: {
    /** The server's whole list. `unsaved` names the chats in which something was written since it was asked for. */
    setAll: {
      prepare: (payload: WireDraft[], unsaved: readonly ChatKey[] = []) => ({
        payload,
        meta: { unsaved },
      }),
      reducer(
        state,
        { payload, meta }: PayloadAction<WireDraft[], string, { unsaved: readonly ChatKey[] }>,
      ) {
        const held = original(state)!.byChat;
        const next: DraftsState['byChat'] = {};
        for (const [key, draft] of Object.entries(held) as [ChatKey, Draft][]) {
          // What is written next needs a later date than the text that was sent or removed.
          if (!draft.text || meta.unsaved.includes(key)) next[key] = draft;
        }
        for (const { chatId, chatType, text, date } of asDrafts(payload) ?? []) {
          const key = chatKey(chatId, chatType);
          const mine = held[key];
          next[key] = mine && mine.date >= date ? mine : { text, date };
        }
        if (!isEqual(held, next)) state.byChat = next;
      },
    },

    localEdit(state, { payload }: PayloadAction<Draft & { chatKey: ChatKey }>) {
      const { text, date, mentions } = payload;
      state.byChat[payload.chatKey] = { text, date, mentions };
    },

    /** The echo of this device's own save has the date that is already held, and changes nothing. */
    applyRemote(state, { payload }: PayloadAction<WireDraft>) {
      const draft = asDraft(payload);
      if (!draft) return;
      const { chatId, chatType, text, date } = draft;
      const key = chatKey(chatId, chatType);
      const held = state.byChat[key];
      if (!held || held.date < date) state.byChat[key] = { text, date };
    },
  },
});

export const draftsActions = slice.actions;
export const draftsReducer = slice.reducer;
