import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

import { messagesActions } from '@/messages/slice';
import type { Mention, Message } from '@/messages/types';
import type { ChatKey } from '@/store/chatKey';

/** For which address the user took the link card off, or put it back. */
export interface LinkChoice {
  turnedOffFor: string | null;
  turnedOnFor: string | null;
}

interface MessageEdit {
  message: Message;
  /** As it is written so far. */
  text: string;
  mentions: Mention[];
  /** The composer that wrote it. While a tablet is being turned there are two. */
  writtenBy?: string;
  link: LinkChoice;
}

/** What the next send does, beside the chat's draft. A reply and an edit exclude each other. */
interface ChatWriting {
  replyTo: Message | null;
  edit: MessageEdit | null;
  link: LinkChoice;
}

/** It belongs to the chat, not to the screen: a tablet that is turned shows the chat on another one. */
interface WritingState {
  byChat: Partial<Record<ChatKey, ChatWriting>>;
}

type InChat<P = unknown> = PayloadAction<P & { chatKey: ChatKey }>;

const UNTOUCHED: LinkChoice = { turnedOffFor: null, turnedOnFor: null };
export const NOTHING_WRITTEN: ChatWriting = { replyTo: null, edit: null, link: UNTOUCHED };

const initialState: WritingState = { byChat: {} };

const slice = createSlice({
  name: 'writing',
  initialState,
  reducers: {
    replyStarted({ byChat }, { payload: { chatKey, message } }: InChat<{ message: Message }>) {
      const { link } = byChat[chatKey] ?? NOTHING_WRITTEN;
      byChat[chatKey] = { replyTo: message, edit: null, link };
    },

    editStarted({ byChat }, { payload: { chatKey, ...edit } }: InChat<Omit<MessageEdit, 'link'>>) {
      const { link } = byChat[chatKey] ?? NOTHING_WRITTEN;
      byChat[chatKey] = { replyTo: null, edit: { ...edit, link: UNTOUCHED }, link };
    },

    editTyped(
      { byChat },
      {
        payload: { chatKey, ...typed },
      }: InChat<Pick<MessageEdit, 'text' | 'mentions' | 'writtenBy'>>,
    ) {
      const edit = byChat[chatKey]?.edit;
      if (edit && edit.text !== typed.text) Object.assign(edit, typed);
    },

    /** Leaves alone what has taken the place of that message. */
    ended({ byChat }, { payload: { chatKey, message } }: InChat<{ message: Message }>) {
      const writing = byChat[chatKey];
      if (writing?.replyTo?.id === message.id) writing.replyTo = null;
      if (writing?.edit?.message.id === message.id) writing.edit = null;
    },

    /** For the message that is being written or edited. */
    linkChosen({ byChat }, { payload: { chatKey, ...choice } }: InChat<Partial<LinkChoice>>) {
      const writing = (byChat[chatKey] ??= { ...NOTHING_WRITTEN });
      (writing.edit ?? writing).link = { ...UNTOUCHED, ...choice };
    },

    /** What a refused send had taken along, unless something else has begun since. */
    broughtBack({ byChat }, { payload: { chatKey, writing } }: InChat<{ writing: ChatWriting }>) {
      const { replyTo, edit } = byChat[chatKey] ?? NOTHING_WRITTEN;
      if (!replyTo && !edit) byChat[chatKey] = writing;
    },
  },
  extraReducers: (builder) =>
    builder.addCase(messagesActions.chatFloored, ({ byChat }, { payload }) => {
      if (payload.floor === null) delete byChat[payload.chatKey];
    }),
});

export const writingActions = slice.actions;
export const writingReducer = slice.reducer;
