/*
 * Holds the messages of the chats and applies what this device does and what the server reports.
 * The reducers pick the chat and leave the work to functions that take a chat and return the next
 * one. An own message comes in through `optimisticAdd` under a negative id and goes on through
 * `departed` to `sentAck` or `markFailed`, while its copy may come with `received`,
 * `historyLoaded` or `syncMerged` before or after the answer. Media resolved for an unknown
 * message wait in `attachmentsBuffer` until `received` or `sentAck` brings its id.
 */
import {
  createSlice,
  isAnyOf,
  original,
  type PayloadAction,
  type UnknownAction,
} from '@reduxjs/toolkit';

import { withIds } from '@/lib/readers';
import type { ChatKey } from '@/store/chatKey';
import { keyMap, type KeyMap } from '@/store/keyMap';

import { applyEditedMedia, carryShown, withoutBoxMedia, withVideoPoster } from './attachments';
import {
  acknowledge,
  type ChatMessages,
  depart,
  EMPTY_CHAT,
  fail,
  findByClientId,
  keepMessages,
  keepUnsent,
  markRead,
  mergePage,
  mergeSync,
  putMessage,
  type Receipt,
  receive,
  removeMessage,
  restoreOwn,
  stepAside,
  updateMessage,
} from './chatMessages';
import type { Attachment, Message, ReactionSummary } from './types';

/** The messages chosen for forwarding and not yet sent. */
export interface PendingForward {
  /**
   * The `ids` mean messages of this chat, so only a floor in this chat thins them out.
   */
  fromKey: ChatKey;
  ids: number[];
}

export interface MessagesState {
  /**
   * A chat without an entry reads as `EMPTY_CHAT`. Reducers assign what `set` and `delete` return,
   * and that assignment is what changes the state.
   */
  byChat: KeyMap<ChatKey, ChatMessages>;
  pendingForward: PendingForward | null;
  /** Media that the server resolved before their message was here, by message id. */
  attachmentsBuffer: Record<number, Attachment[]>;
}

type InChat<P = unknown> = PayloadAction<P & { chatKey: ChatKey }>;

type Edit = Pick<Message, 'text' | 'updatedAt' | 'mentions' | 'entities' | 'links'> & {
  messageId: number;
  /** Left out, these three stay as they are; an empty list removes. */
  inlineKeyboard?: Message['inlineKeyboard'];
  noPreview?: boolean;
  mediaAttachments?: Attachment[];
};

const ATTACHMENTS_BUFFER_MAX = 50;

const initialState: MessagesState = {
  byChat: keyMap(),
  pendingForward: null,
  attachmentsBuffer: {},
};

/** Ids below 0 belong to messages that were never sent. */
const fromServer = (messages: unknown) => withIds<Message>(messages).filter(({ id }) => id > 0);

/**
 * For news about what is already there. A chat without an entry is left alone, so a late event
 * can't bring back one that was removed. When `next` returns the same chat, writing it back must
 * leave the state the same object.
 */
const change = (
  state: MessagesState,
  chatKey: ChatKey,
  next: (chat: ChatMessages) => ChatMessages,
) => {
  const chat = state.byChat.get(chatKey);
  if (chat) state.byChat = state.byChat.set(chatKey, next(chat));
};

/**
 * For news that may be the first of a chat, which then starts from `EMPTY_CHAT`. Check beforehand
 * that there is something to add, or an empty entry is made.
 */
const changeOrCreate = (
  state: MessagesState,
  chatKey: ChatKey,
  next: (chat: ChatMessages) => ChatMessages,
) => {
  state.byChat = state.byChat.set(chatKey, next(state.byChat.get(chatKey) ?? EMPTY_CHAT));
};

/**
 * For changes to an own message whose id may be replaced at any time: the answer turns -1 into 50,
 * but `clientId` stays. If nobody has that `clientId`, the chat stays as it is.
 */
const changeByClientId = (
  state: MessagesState,
  chatKey: ChatKey,
  clientId: string,
  next: (message: Message) => Partial<Message>,
) =>
  change(state, chatKey, (chat) => {
    const id = findByClientId(chat, clientId);
    return id === undefined ? chat : updateMessage(chat, id, next);
  });

/**
 * For events that name only the message. It goes through the chats and gives the first that has
 * the id, or undefined.
 */
export const chatKeyOf = (state: MessagesState, messageId: number) =>
  state.byChat.entries().find(([, chat]) => chat.entities.has(messageId))?.[0];

/**
 * The shown list takes over what only this device knows, such as a poster file. `standsFor` gets
 * the server's list as it is, so that nothing of this device sticks to it.
 */
const resolve =
  (attachments: Attachment[]) =>
  (message: Message): Partial<Message> => ({
    // An edit of which this device hasn't heard may have come between.
    attachments: carryShown(attachments, message.attachments, { mayDiffer: true }),
    ...(message.standsFor && { standsFor: { ...message.standsFor, attachments } }),
  });

const editedFields =
  ({ text, updatedAt, mentions, entities, links, ...optional }: Edit) =>
  ({ attachments }: Message): Partial<Message> => {
    const { inlineKeyboard, noPreview, mediaAttachments } = optional;
    // These five are written even when undefined: mentions and entities are offsets into the old
    // text and must not outlive it.
    const fields: Partial<Message> = { text, updatedAt, mentions, entities, links };
    // When left out, the key isn't set at all and the old keyboard stays. An empty list sets it to
    // undefined, which removes it.
    if (inlineKeyboard !== undefined) {
      fields.inlineKeyboard = inlineKeyboard?.length ? inlineKeyboard : undefined;
    }
    // Compared with undefined because `false` is a value of its own here and has to get through.
    if (noPreview !== undefined) fields.noPreview = noPreview;
    // An empty list is truthy, so it goes on below and removes the media; only a missing one stops
    // here.
    if (!mediaAttachments) return fields;
    return {
      ...fields,
      attachments: applyEditedMedia(attachments, mediaAttachments),
      // The same media in the forms that a new message brings, for the chat's preview.
      media: mediaAttachments,
      imageUrl: null,
      videoId: null,
    };
  };

/**
 * To be called once the message can have its server id in the chat, so after `receive` or
 * `acknowledge`. It uses the waiting list once and removes it.
 */
const applyBuffered = (state: MessagesState, chatKey: ChatKey, messageId: number) => {
  // The plain list: a draft of it must not get into a message.
  const buffered = original(state)?.attachmentsBuffer[messageId];
  if (!buffered) return;
  change(state, chatKey, (chat) => updateMessage(chat, messageId, resolve(buffered)));
  delete state.attachmentsBuffer[messageId];
};

/**
 * A newer list for the same message replaces the older one. Beyond the limit the lowest id goes,
 * whenever it came: with 101 to 150 waiting, a list for 100 is itself dropped at once.
 */
const buffer = ({ attachmentsBuffer }: MessagesState, messageId: number, list: Attachment[]) => {
  attachmentsBuffer[messageId] = list;
  const ids = Object.keys(attachmentsBuffer).map(Number);
  if (ids.length > ATTACHMENTS_BUFFER_MAX) delete attachmentsBuffer[Math.min(...ids)];
};

const slice = createSlice({
  name: 'messages',
  initialState,
  reducers: {
    hydrated(state, { payload }: PayloadAction<Partial<Record<ChatKey, Message[]>>>) {
      for (const [key, cached] of Object.entries(payload)) {
        const messages = fromServer(cached);
        // What is already in the state is at least as new as the cache, so such a chat is skipped
        // as a whole and not merged.
        if (!messages.length || state.byChat.has(key as ChatKey)) continue;
        const chat = mergeSync(EMPTY_CHAT, messages);
        // Marked as loaded so that the cached messages count as a page and can be shown.
        state.byChat = state.byChat.set(key as ChatKey, { ...chat, loaded: true });
      }
    },

    historyLoaded(
      state,
      {
        payload: { chatKey, messages, hasMore },
      }: InChat<{ messages: Message[]; hasMore: boolean }>,
    ) {
      const page = fromServer(messages);
      // An empty page is merged too, since it still brings `hasMore`.
      changeOrCreate(state, chatKey, (chat) => mergePage(chat, page, hasMore));
    },

    /** The first page. */
    historyRefused(state, { payload: { chatKey } }: InChat) {
      // A chat that is already loaded, if only from the cache, keeps what it shows. Otherwise both
      // marks are set, and `selectHasPage` stays false.
      changeOrCreate(state, chatKey, (chat) =>
        chat.loaded ? chat : { ...chat, loaded: true, isRefused: true },
      );
    },

    received(state, { payload: { chatKey, message } }: InChat<{ message: Message }>) {
      // Checked first, so that a message without a usable id doesn't create a chat.
      if (!fromServer([message]).length) return;
      changeOrCreate(state, chatKey, (chat) => receive(chat, message));
      applyBuffered(state, chatKey, message.id);
    },

    syncMerged(state, { payload: { chatKey, messages } }: InChat<{ messages: Message[] }>) {
      const changes = fromServer(messages);
      // Without this check, a chat with no changes would get an empty entry.
      if (changes.length) changeOrCreate(state, chatKey, (chat) => mergeSync(chat, changes));
    },

    optimisticAdd(state, { payload: { chatKey, message } }: InChat<{ message: Message }>) {
      changeOrCreate(state, chatKey, (chat) => putMessage(chat, message));
    },

    /** An own message from the last run of the app, which the server may have taken since. */
    unsentRestored(state, { payload: { chatKey, message } }: InChat<{ message: Message }>) {
      changeOrCreate(state, chatKey, (chat) => restoreOwn(chat, message));
    },

    /** Its uploads take too long, and what was written after it goes first. */
    overtaken(state, { payload: { chatKey, tempId } }: InChat<{ tempId: number }>) {
      change(state, chatKey, (chat) => stepAside(chat, tempId));
    },

    /** From now on the server's copy may come. Its media have been uploaded. */
    departed(state, { payload }: InChat<{ tempId: number; media?: Attachment[] }>) {
      // A message that had nothing to upload comes without `media`.
      const { chatKey, tempId, media = [] } = payload;
      change(state, chatKey, (chat) => depart(chat, tempId, media));
    },

    optimisticMediaDropped(state, { payload }: InChat<{ clientId: string; mediaIndex: number }>) {
      changeByClientId(state, payload.chatKey, payload.clientId, ({ attachments }) => ({
        attachments: attachments && withoutBoxMedia(attachments, payload.mediaIndex),
      }));
    },

    optimisticDropped(state, { payload: { chatKey, clientId } }: InChat<{ clientId: string }>) {
      change(state, chatKey, (chat) => {
        const id = findByClientId(chat, clientId);
        return id === undefined ? chat : removeMessage(chat, id);
      });
    },

    sentAck(state, { payload: { chatKey, ...receipt } }: InChat<Receipt>) {
      change(state, chatKey, (chat) => acknowledge(chat, receipt));
      // The resolved media may have come before the answer. Only now does the message have the id
      // under which they wait.
      applyBuffered(state, chatKey, receipt.id);
    },

    markFailed(state, { payload: { chatKey, tempId } }: InChat<{ tempId: number }>) {
      change(state, chatKey, (chat) => fail(chat, tempId));
    },

    /** The chat was deleted up to and including `floor`, or as a whole with null. */
    chatFloored(state, { payload: { chatKey, floor } }: InChat<{ floor: number | null }>) {
      // Null spares nothing, not even unsent messages. With 3, the messages 1, 2 and 3 go, while 4
      // and -1 stay.
      const survives = (id: number) => floor !== null && (id < 0 || id > floor);
      change(state, chatKey, (chat) => keepMessages(chat, survives));
      // Without its entry, the chat counts as never loaded again.
      if (!state.byChat.get(chatKey)?.ids.length) state.byChat = state.byChat.delete(chatKey);
      const forward = state.pendingForward;
      if (forward?.fromKey !== chatKey) return;
      forward.ids = forward.ids.filter(survives);
      if (!forward.ids.length) state.pendingForward = null;
    },

    resetChat(state, { payload: { chatKey } }: InChat) {
      changeOrCreate(state, chatKey, keepUnsent);
    },

    edited(state, { payload }: InChat<Edit>) {
      change(state, payload.chatKey, (chat) =>
        updateMessage(chat, payload.messageId, editedFields(payload)),
      );
    },

    deleted(state, { payload: { chatKey, messageId } }: InChat<{ messageId: number }>) {
      change(state, chatKey, (chat) => removeMessage(chat, messageId));
    },

    attachmentsResolved(
      state,
      { payload }: PayloadAction<{ messageId: number; attachments: Attachment[] }>,
    ) {
      const { messageId, attachments } = payload;
      const chatKey = chatKeyOf(state, messageId);
      // The event may be faster than its message, so an unknown id is a reason to wait. `buffer`
      // returns nothing, as a reducer that has changed its draft must.
      if (!chatKey) return buffer(state, messageId, attachments);
      change(state, chatKey, (chat) => updateMessage(chat, messageId, resolve(attachments)));
      // An older list under this id would otherwise be applied later, over the newer one.
      delete state.attachmentsBuffer[messageId];
    },

    /** `localId` is the message's `clientId`. */
    videoPosterResolved(
      state,
      { payload }: InChat<{ localId: string; mediaIndex: number; imageUrl: string }>,
    ) {
      const { chatKey, localId, mediaIndex, imageUrl } = payload;
      changeByClientId(state, chatKey, localId, ({ attachments }) => ({
        attachments: attachments && withVideoPoster(attachments, mediaIndex, imageUrl),
      }));
    },

    /** What is left out stays: events about other people's reactions don't know the user's own. */
    reacted(state, { payload }: PayloadAction<ReactionSummary & { messageId: number }>) {
      const { messageId, ...summary } = payload;
      const chatKey = chatKeyOf(state, messageId);
      if (!chatKey) return;
      // A key with the value undefined, such as `reactionsOrder` when the server omits it, would
      // overwrite what is known, so it is taken out.
      const given = Object.entries(summary).filter(([, value]) => value !== undefined);
      change(state, chatKey, (chat) =>
        updateMessage(chat, messageId, () => Object.fromEntries(given)),
      );
    },

    markRead(state, { payload: messageIds }: PayloadAction<number[]>) {
      // The ids come without chats, and one id may be in several, so it goes through them all.
      // Chats in which nothing changed are not written.
      for (const [chatKey, chat] of state.byChat.entries()) {
        const next = markRead(chat, messageIds);
        if (next !== chat) state.byChat = state.byChat.set(chatKey, next);
      }
    },

    forwardStarted(state, { payload }: PayloadAction<PendingForward>) {
      state.pendingForward = payload;
    },

    forwardCleared(state) {
      state.pendingForward = null;
    },
  },
});

export const messagesActions = slice.actions;

/**
 * These state a result and not a step, such as a count of reactions instead of one more, so
 * applying one again to the same messages ends in the same state. A new action belongs here only
 * if that holds for it too.
 */
const isChange = isAnyOf(
  messagesActions.edited,
  messagesActions.deleted,
  messagesActions.chatFloored,
  messagesActions.attachmentsResolved,
  messagesActions.reacted,
  messagesActions.markRead,
);

/** Once more, the end of a whole chat would take what has been written since. New messages no answer takes away. */
export const isMessageFact = (action: UnknownAction) =>
  isChange(action) && !(messagesActions.chatFloored.match(action) && action.payload.floor === null);

export const messagesReducer = slice.reducer;
