import { createSlice, isAnyOf, type PayloadAction } from '@reduxjs/toolkit';

import { isEqual } from '@/lib/isEqual';
import type { ChatRef } from '@/store/chatKey';

/** A message that the server will send on its own; further fields stay as they come. */
export interface ScheduledMessage extends ChatRef {
  id: number;
  /** Unix seconds, like `createdAt`. */
  scheduleDate: number;
  createdAt?: number;
  silent?: boolean;
  text: string | null;
}

/** Only what is given changes. */
export interface ScheduledChanges {
  text?: string;
  scheduleDate?: number;
}

export interface ScheduledState {
  items: Record<number, ScheduledMessage>;
  /** Tells an empty list from one that hasn't come yet. */
  loaded: boolean;
  /** What couldn't be saved: it stands in its editor whenever the list is open. */
  unsaved: (ScheduledChanges & { id: number }) | null;
}

const initialState: ScheduledState = { items: {}, loaded: false, unsaved: null };

const upsert = ({ items }: ScheduledState, messages: ScheduledMessage[]) => {
  for (const message of messages) {
    if (!isEqual(items[message.id], message)) items[message.id] = message;
  }
};

/** Replaces those of the present messages that `covers` accepts. */
const replace = (
  state: ScheduledState,
  messages: ScheduledMessage[],
  covers: (message: ScheduledMessage) => boolean,
) => {
  const ids = new Set(messages.map(({ id }) => id));
  for (const message of Object.values(state.items)) {
    if (covers(message) && !ids.has(message.id)) delete state.items[message.id];
  }
  upsert(state, messages);
  state.loaded = true;
};

const slice = createSlice({
  name: 'scheduled',
  initialState,
  reducers: {
    replaceAll(state, { payload }: PayloadAction<ScheduledMessage[]>) {
      replace(state, payload, () => true);
    },

    replaceForChat(state, { payload }: PayloadAction<ChatRef & { items: ScheduledMessage[] }>) {
      const { chatId, chatType, items } = payload;
      replace(state, items, (held) => held.chatId === chatId && held.chatType === chatType);
    },

    upsertMany(state, { payload }: PayloadAction<ScheduledMessage[]>) {
      upsert(state, payload);
    },

    removed(state, { payload: id }: PayloadAction<number>) {
      delete state.items[id];
    },

    notSaved(state, { payload }: PayloadAction<ScheduledState['unsaved']>) {
      state.unsaved = payload;
    },
  },
});

export const scheduledActions = slice.actions;
export const isScheduledFact = isAnyOf(scheduledActions.upsertMany, scheduledActions.removed);

export const scheduledReducer = slice.reducer;
