import { createSlice, isAnyOf, original, type PayloadAction } from '@reduxjs/toolkit';

import { isEqual } from '@/lib/isEqual';
import { previewFacts, previewMediaCounts } from '@/messages/previewFacts';
import { messagesActions } from '@/messages/slice';
import { chatKey, type ChatKey, type ChatRef, type ChatType } from '@/store/chatKey';
import { keyMap } from '@/store/keyMap';

import { type MemberPage, withMemberPage } from './memberPage';
import {
  mergeBotInfo,
  type ById,
  mergeTimeline,
  type Previews,
  type Timeline,
  withPreview,
} from './mergeTimeline';
import { itemKey, noChats, type OrderedChats } from './orderedChats';
import type { Bot, ChatPreview, Room, RoomRoleEntry, TimelineChannel, TimelineItem } from './types';

interface ChatScreen {
  key: ChatKey;
  /** Names the screen instance. */
  token: string;
}

export interface ChatsState {
  items: OrderedChats;
  rooms: ById<Room>;
  channels: ById<TimelineChannel>;
  bots: ById<Bot>;
  previews: Previews;
  /** The members of a group loaded so far, in the order they came. */
  members: ById<number[]>;
  /** Those of them who joined and whom no page has listed yet. They stand last. */
  newMembers: ById<number[]>;
  memberCounts: ById<number>;
  membersHasMore: ById<boolean>;
  roomRoles: ById<RoomRoleEntry[]>;
  /** Pinned messages. */
  sticky: Partial<Record<ChatKey, number[]>>;
  /** The chat in front. */
  focused: ChatScreen | null;
  /** All screens that show a chat, the focused one last. */
  open: ChatScreen[];
  /** The number of the latest deletion of each chat deleted on this device, and of channels deleted anywhere. */
  deleted: Partial<Record<ChatKey, number>>;
  deletedSeq: number;
  /** The list has been shown at least once, from the cache or the server. */
  loaded: boolean;
  /** Chats from the cache that no full list of the server has confirmed yet. */
  hydratedKeys: ChatKey[];
}

interface CachedChats extends Pick<ChatsState, 'rooms' | 'channels' | 'bots'> {
  items: TimelineItem[];
  previews: Partial<Record<ChatKey, ChatPreview>>;
}

interface DialogRef {
  id: number;
  type: ChatType;
}

const initialState: ChatsState = {
  items: noChats,
  rooms: {},
  channels: {},
  bots: {},
  previews: keyMap(),
  members: {},
  newMembers: {},
  memberCounts: {},
  membersHasMore: {},
  roomRoles: {},
  sticky: {},
  focused: null,
  open: [],
  deleted: {},
  deletedSeq: 0,
  loaded: false,
  hydratedKeys: [],
};

const without = (screens: ChatScreen[], token: string) =>
  screens.filter((screen) => screen.token !== token);

/** Whether any screen shows the chat. What is done for an open chat ends with the last one. */
export const isOpen = ({ open }: ChatsState, key: ChatKey) =>
  open.some((screen) => screen.key === key);

const dropChat = (state: ChatsState, key: ChatKey) => {
  state.items = state.items.delete(key);
  state.previews = state.previews.delete(key);
  delete state.sticky[key];
};

const dropRoomRecords = (state: ChatsState, id: number) => {
  const { rooms, members, newMembers, memberCounts, membersHasMore, roomRoles } = state;
  for (const records of [rooms, members, newMembers, memberCounts, membersHasMore, roomRoles]) {
    delete records[id];
  }
};

const patch = <T extends { id: number }>(records: ById<T>, fields: Partial<T> & { id: number }) => {
  const held = records[fields.id];
  const patched = { ...held, ...fields } as T;
  if (held && !isEqual(held, patched)) records[fields.id] = patched;
};

const learnBot = ({ bots }: ChatsState, id: number, info: Bot) => {
  const bot = mergeBotInfo(bots[id], info);
  if (!isEqual(bots[id], bot)) bots[id] = bot;
};

const slice = createSlice({
  name: 'chats',
  initialState,
  reducers: {
    /** From the cache; what the server sent in the meantime wins. */
    hydrated(state, { payload }: PayloadAction<CachedChats>) {
      const { items } = payload;
      if (state.loaded || state.items.size || !items.length) return;
      state.items = state.items.merge(items, (held) => held);
      state.rooms = payload.rooms;
      state.channels = payload.channels;
      state.bots = { ...payload.bots, ...state.bots };
      state.previews = keyMap(Object.entries(payload.previews) as [ChatKey, ChatPreview][]);
      state.hydratedKeys = items.map(itemKey);
      state.loaded = true;
    },

    addTimeline(state, { payload }: PayloadAction<Timeline>) {
      Object.assign(state, mergeTimeline(original(state) as ChatsState, payload));
      state.items = state.items.merge(payload.items, (held, { order }) =>
        held.order === order ? held : { ...held, order },
      );
      state.loaded = true;
      if (payload.full && state.hydratedKeys.length) state.hydratedKeys = [];
    },

    applySorts(state, { payload }: PayloadAction<TimelineItem[]>) {
      state.items = state.items.merge(payload, (held, item) => (isEqual(held, item) ? held : item));
    },

    /** By its newest message; an older one that comes late changes nothing. */
    bump(state, { payload }: PayloadAction<ChatRef & { order: number; preview?: ChatPreview }>) {
      const { chatId, chatType, order, preview } = payload;
      const key = chatKey(chatId, chatType);
      const shown = state.previews.get(key);
      if (preview && shown && (shown.date - preview.date || shown.id - preview.id) > 0) return;
      state.items = state.items.bump(payload, order);
      if (preview) state.previews = state.previews.set(key, preview);
    },

    setPreview(
      state,
      { payload }: PayloadAction<{ chatKey: ChatKey; preview: ChatPreview | null }>,
    ) {
      state.previews = payload.preview
        ? withPreview(state.previews, payload.chatKey, payload.preview)
        : state.previews.delete(payload.chatKey);
    },

    patchChannel(state, { payload }: PayloadAction<Partial<TimelineChannel> & { id: number }>) {
      patch(state.channels, payload);
    },

    removeChannel(state, { payload: id }: PayloadAction<number>) {
      delete state.channels[id];
      dropChat(state, chatKey(id, 'channel'));
    },

    /** Once is enough: a channel never comes back. */
    channelDeleted(state, { payload: id }: PayloadAction<number>) {
      state.deleted[chatKey(id, 'channel')] ??= ++state.deletedSeq;
    },

    patchRoom(state, { payload }: PayloadAction<Partial<Room> & { id: number }>) {
      patch(state.rooms, payload);
    },

    removeRoom(state, { payload: id }: PayloadAction<number>) {
      dropRoomRecords(state, id);
      dropChat(state, chatKey(id, 'group'));
    },

    setRoomRoles(state, { payload }: PayloadAction<{ roomId: number; roles: RoomRoleEntry[] }>) {
      state.roomRoles[payload.roomId] = payload.roles;
    },

    /** The messages up to the floor are gone, all of them when it is null. */
    dialogFloored(state, { payload }: PayloadAction<DialogRef & { floor: number | null }>) {
      const key = chatKey(payload.id, payload.type);
      const floor = payload.floor ?? Infinity;
      const preview = state.previews.get(key);
      if (preview && preview.id <= floor) state.previews = state.previews.delete(key);
      const sticky = state.sticky[key] ?? [];
      const left = sticky.filter((id) => id > floor);
      if (!left.length) delete state.sticky[key];
      else if (left.length < sticky.length) state.sticky[key] = left;
    },

    /** A chat with one person or bot is no longer listed. */
    dialogLost(state, { payload: key }: PayloadAction<ChatKey>) {
      dropChat(state, key);
    },

    removeDialog(
      state,
      {
        payload: { id, type, origin },
      }: PayloadAction<DialogRef & { origin: 'here' | 'elsewhere' }>,
    ) {
      const key = chatKey(id, type);
      dropChat(state, key);
      state.hydratedKeys = state.hydratedKeys.filter((hydrated) => hydrated !== key);
      if (origin === 'here') state.deleted[key] = ++state.deletedSeq;
    },

    setSticky(
      { sticky },
      { payload }: PayloadAction<{ chatKey: ChatKey; stickyMessageIds: number[] }>,
    ) {
      const { chatKey: key, stickyMessageIds: ids } = payload;
      const held = sticky[key];
      if (held ? !isEqual(held, ids) : ids.length) sticky[key] = ids;
    },

    /** Puts one message to its place among the pinned ones, or takes it off them with -1. */
    pinMoved(
      { sticky },
      {
        payload: { chatKey: key, messageId, place },
      }: PayloadAction<{ chatKey: ChatKey; messageId: number; place: number }>,
    ) {
      const ids = (sticky[key] ?? []).filter((id) => id !== messageId);
      if (place >= 0) ids.splice(place, 0, messageId);
      if (!isEqual(sticky[key] ?? [], ids)) sticky[key] = ids;
    },

    /** A bot link was opened. */
    rememberBot(
      state,
      { payload }: PayloadAction<{ botId: number; handle: string; startPayload?: string }>,
    ) {
      const startPayload = payload.startPayload?.trim() || undefined;
      learnBot(state, payload.botId, { handle: payload.handle, startPayload });
    },

    botInfoLoaded(
      state,
      { payload: { botId, ...info } }: PayloadAction<{ botId: number } & Omit<Bot, 'startPayload'>>,
    ) {
      learnBot(state, botId, info);
    },

    botProfileUpdated(
      state,
      {
        payload: { botId, ...profile },
      }: PayloadAction<{ botId: number } & Pick<Bot, 'name' | 'avatar' | 'description' | 'about'>>,
    ) {
      learnBot(state, botId, profile);
    },

    /** The screen has come, or come back to the front. */
    setFocused(state, { payload }: PayloadAction<ChatScreen>) {
      if (isEqual(state.focused, payload)) return;
      state.open = [...without(state.open, payload.token), payload];
      state.focused = payload;
    },

    /** The screen has gone, and the one that was in front before is so again. */
    clearFocused(state, { payload: token }: PayloadAction<string>) {
      state.open = without(state.open, token);
      state.focused = state.open.at(-1) ?? null;
    },

    /** One page of the list, with `offset` others before it. */
    appendMembers(state, { payload: page }: PayloadAction<MemberPage & { roomId: number }>) {
      const { roomId, total, hasMore } = page;
      const { members, newMembers, memberCounts, membersHasMore } = state;
      if (typeof total === 'number') memberCounts[roomId] = total;
      const held = { all: members[roomId] ?? [], joined: newMembers[roomId] ?? [] };
      const placed = withMemberPage(held, page);
      if (!placed) return;
      if (!isEqual(members[roomId], placed.all)) members[roomId] = placed.all;
      newMembers[roomId] = placed.joined;
      if (typeof hasMore === 'boolean') membersHasMore[roomId] = hasMore;
      memberCounts[roomId] ??= placed.all.length;
    },

    laterMembersForgotten(
      { members, newMembers, membersHasMore },
      { payload: { roomId, kept } }: PayloadAction<{ roomId: number; kept: number }>,
    ) {
      const held = members[roomId];
      if (!held || held.length <= kept) return;
      members[roomId] = held.slice(0, kept);
      membersHasMore[roomId] = true;
      delete newMembers[roomId];
    },

    setMemberCount(
      { memberCounts },
      { payload }: PayloadAction<{ roomId: number; count: number }>,
    ) {
      memberCounts[payload.roomId] = payload.count;
    },

    addMember(
      { members, newMembers, memberCounts, membersHasMore },
      { payload: { roomId, userId } }: PayloadAction<{ roomId: number; userId: number }>,
    ) {
      const held = members[roomId];
      if (!held || held.includes(userId)) return;
      // Among those who aren't loaded yet they may have been counted already.
      if (!membersHasMore[roomId]) memberCounts[roomId] = (memberCounts[roomId] ?? held.length) + 1;
      held.push(userId);
      (newMembers[roomId] ??= []).push(userId);
    },

    removeMember(
      { members, newMembers, memberCounts },
      { payload: { roomId, userId } }: PayloadAction<{ roomId: number; userId: number }>,
    ) {
      const held = members[roomId];
      if (!held?.includes(userId)) return;
      memberCounts[roomId] = Math.max(0, (memberCounts[roomId] ?? held.length) - 1);
      members[roomId] = held.filter((id) => id !== userId);
      newMembers[roomId] = newMembers[roomId]?.filter((id) => id !== userId);
    },
  },
  extraReducers: (builder) =>
    builder
      .addCase(messagesActions.edited, (state, { payload }) => {
        const { chatKey: key, messageId, text, mediaAttachments } = payload;
        const held = state.previews.get(key);
        if (held?.id !== messageId) return;
        const { media: heldMedia, ...rest } = held;
        const media = mediaAttachments
          ? previewMediaCounts({ media: mediaAttachments })
          : heldMedia;
        const edited = { ...rest, text, ...(media && { media }) };
        state.previews = withPreview(state.previews, key, edited);
      })
      // The message itself tells more than the chat list does, which may have no words for a call.
      .addCase(messagesActions.historyLoaded, (state, { payload: { chatKey: key, messages } }) => {
        const held = state.previews.get(key);
        const message = held && messages.find(({ id }) => id === held.id);
        if (!message) return;
        state.previews = withPreview(state.previews, key, { ...held, ...previewFacts(message) });
      }),
});

export const chatsActions = slice.actions;

export const isChatFact = isAnyOf(
  chatsActions.addTimeline,
  chatsActions.applySorts,
  chatsActions.bump,
  chatsActions.setPreview,
  chatsActions.patchChannel,
  chatsActions.removeChannel,
  chatsActions.channelDeleted,
  chatsActions.patchRoom,
  chatsActions.removeRoom,
  chatsActions.dialogFloored,
  chatsActions.dialogLost,
  chatsActions.setSticky,
  chatsActions.pinMoved,
  chatsActions.botInfoLoaded,
  chatsActions.botProfileUpdated,
  chatsActions.setRoomRoles,
  chatsActions.setMemberCount,
);

export const chatsReducer = slice.reducer;
