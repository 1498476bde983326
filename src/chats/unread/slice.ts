import {
  createSlice,
  isAnyOf,
  original,
  type PayloadAction,
  type UnknownAction,
} from '@reduxjs/toolkit';

import { chatKey, type ChatKey, isBadgeCountableChatKey } from '@/store/chatKey';
import { keyMap, type KeyMap } from '@/store/keyMap';

import {
  type ByChat,
  isCount,
  refsOf,
  reuseEqual,
  reuseUnchanged,
  serverBadgeChats,
  snapshotChannels,
  type UnreadIds,
  unreadOf,
  type UnreadSnapshot,
} from './snapshot';

export interface UnreadState {
  /** Ids of the unread messages. */
  byChat: UnreadIds;
  /** Those that mention the user. */
  refsByChat: ByChat<number[]>;
  /** Where an open chat draws its unread separator. */
  boundary: ByChat<number>;
  /** The server has told what is unread since the start or the sign-in. */
  live: boolean;
  /** The server's number of chats with unread messages, counted on here; null when it gave none. */
  badgeChats: number | null;
  /** The chats that were added to it here; each counts once, however often it is read and written to. */
  badgeRaisedBy: KeyMap<ChatKey, true>;
  /** Unread posts, only counts above 0. */
  channels: ByChat<number>;
  /** The newest message of a chat that was read, in a channel also the newest post counted: no later word of it is news. */
  settled: KeyMap<ChatKey, number>;
  /** The last posts that were withdrawn, whose events may come twice. */
  withdrawn: number[];
  /** Whether `badgeChats` counts channels too. */
  channelsInBadge: boolean;
}

interface MessageRef {
  chatKey: ChatKey;
  messageId: number;
}

type ChannelCounts = Partial<
  Record<number, { id: number; unread?: number; message?: { id: number } | null }>
>;

const MOST_WITHDRAWN = 100;

const initialState: UnreadState = {
  byChat: keyMap(),
  refsByChat: {},
  boundary: {},
  live: false,
  badgeChats: null,
  badgeRaisedBy: keyMap(),
  channels: {},
  settled: keyMap(),
  withdrawn: [],
  channelsInBadge: false,
};

const numbersIn = (list: unknown) =>
  Array.isArray(list) ? list.filter((id): id is number => typeof id === 'number') : [];

const keepUnread = (state: UnreadState, key: ChatKey, stays: (id: number) => boolean) => {
  const held = state.byChat.get(key);
  if (!held || held.every(stays)) return;
  const left = held.filter(stays);
  state.byChat = left.length ? state.byChat.set(key, left) : state.byChat.delete(key);
};

const keepRefs = ({ refsByChat }: UnreadState, key: ChatKey, stays: (id: number) => boolean) => {
  const held = refsByChat[key];
  if (!held || held.every(stays)) return;
  refsByChat[key] = held.filter(stays);
  if (!refsByChat[key].length) delete refsByChat[key];
};

/** They have been read, and the jump to them works all the same until the chat closes. */
const withRefsOfOpenChats = (
  { refsByChat, boundary }: UnreadState,
  unread: ReturnType<typeof refsOf>,
) => {
  const refs = { ...unread };
  for (const key of Object.keys(boundary) as ChatKey[]) {
    const known = refsByChat[key];
    if (known) refs[key] = [...new Set([...known, ...(refs[key] ?? [])])];
  }
  return refs;
};

const isSettled = ({ settled }: UnreadState, key: ChatKey, messageId: number) =>
  messageId <= (settled.get(key) ?? 0);

const settle = (state: UnreadState, key: ChatKey, messageId = 0) => {
  if (!isSettled(state, key, messageId)) state.settled = state.settled.set(key, messageId);
};

const takeCounts = (state: UnreadState, records: ChannelCounts) => {
  const { channels } = state;
  for (const record of Object.values(records)) {
    if (!record || !Number.isInteger(record.id) || !isCount(record.unread)) continue;
    const key = chatKey(record.id, 'channel');
    if (record.unread > 0) channels[key] = record.unread;
    else delete channels[key];
    settle(state, key, record.message?.id);
  }
};

const slice = createSlice({
  name: 'unread',
  initialState,
  reducers: {
    /** From the cache. */
    hydrated(state, { payload }: PayloadAction<ByChat<unknown[]>>) {
      if (state.byChat.size) return;
      const lists = Object.entries(payload)
        .map(([key, ids]) => [key as ChatKey, numbersIn(ids)] as const)
        .filter(([, ids]) => ids.length);
      state.byChat = keyMap(lists);
    },

    setAll(state, { payload }: PayloadAction<UnreadSnapshot>) {
      const held = original(state) as UnreadState;
      const unread = unreadOf(payload);
      state.byChat = reuseUnchanged(held.byChat, unread);
      const refs = withRefsOfOpenChats(held, refsOf(unread, payload.refMessageIds));
      state.refsByChat = reuseEqual(held.refsByChat, refs);
      const channels = snapshotChannels(payload);
      if (channels) state.channels = reuseEqual(held.channels, channels);
      state.channelsInBadge = isCount(payload.chatsChannels);
      state.badgeChats = serverBadgeChats(payload);
      if (held.badgeRaisedBy.size) state.badgeRaisedBy = keyMap();
      state.live = true;
    },

    /** From the cache. */
    hydratedChannels(state, { payload }: PayloadAction<ChannelCounts>) {
      if (!state.live && !Object.keys(state.channels).length) takeCounts(state, payload);
    },

    /** The chat list counts unread posts too, which is good enough until a snapshot does. */
    timelineChannels(state, { payload }: PayloadAction<ChannelCounts>) {
      if (!state.channelsInBadge) takeCounts(state, payload);
    },

    bumpChannel(
      state,
      { payload }: PayloadAction<{ chatKey: ChatKey; postId: number; raisesBadge: boolean }>,
    ) {
      if (isSettled(state, payload.chatKey, payload.postId)) return;
      settle(state, payload.chatKey, payload.postId);
      const count = state.channels[payload.chatKey] ?? 0;
      state.channels[payload.chatKey] = count + 1;
      const raisesBadge = payload.raisesBadge && state.channelsInBadge && count === 0;
      if (raisesBadge && state.badgeChats !== null) state.badgeChats++;
    },

    dropChannelPost(
      { channels, withdrawn },
      { payload }: PayloadAction<{ chatKey: ChatKey; postId: number }>,
    ) {
      if (withdrawn.includes(payload.postId)) return;
      withdrawn.push(payload.postId);
      if (withdrawn.length > MOST_WITHDRAWN) withdrawn.shift();
      const count = channels[payload.chatKey] ?? 0;
      if (count > 1) channels[payload.chatKey] = count - 1;
      else delete channels[payload.chatKey];
    },

    addMessage(
      state,
      {
        payload,
      }: PayloadAction<MessageRef & { hasRef?: boolean; muted?: boolean; isOpen?: boolean }>,
    ) {
      const { chatKey: key, messageId, hasRef, muted, isOpen } = payload;
      const isRead = isSettled(state, key, messageId);
      // An open chat counts as read at once, also where somebody has scrolled up and needs the way to a mention.
      const isNews = hasRef && (isOpen || !isRead) && !state.refsByChat[key]?.includes(messageId);
      if (isNews) (state.refsByChat[key] ??= []).push(messageId);
      if (isRead) return;
      const unread = state.byChat.get(key) ?? [];
      if (!unread.includes(messageId)) state.byChat = state.byChat.set(key, [...unread, messageId]);
      const isCounted = unread.length || state.badgeRaisedBy.has(key);
      if (state.badgeChats === null || isCounted || muted || !isBadgeCountableChatKey(key)) return;
      state.badgeChats++;
      state.badgeRaisedBy = state.badgeRaisedBy.set(key, true);
    },

    removeMessages(state, { payload }: PayloadAction<number[]>) {
      if (!payload.length) return;
      const gone = new Set(payload);
      const stays = (id: number) => !gone.has(id);
      // Most marks are for the user's own messages and touch none of these lists.
      for (const [key, ids] of state.byChat.entries()) {
        if (!ids.every(stays)) keepUnread(state, key, stays);
      }
      for (const key of Object.keys(state.refsByChat) as ChatKey[]) keepRefs(state, key, stays);
    },

    /** The first one holds for as long as the chat is open. */
    setBoundary({ boundary }, { payload }: PayloadAction<MessageRef>) {
      boundary[payload.chatKey] ??= payload.messageId;
    },

    clearBoundary({ boundary }, { payload: key }: PayloadAction<ChatKey>) {
      delete boundary[key];
    },

    /** The user read the chat up to a message. Mentions stay until it closes, so that the jump to them works. */
    clearChat: {
      prepare: (payload: ChatKey, upTo = 0) => ({ payload, meta: { upTo } }),
      reducer(state, { payload: key, meta }: PayloadAction<ChatKey, string, { upTo: number }>) {
        state.byChat = state.byChat.delete(key);
        delete state.channels[key];
        settle(state, key, meta.upTo);
      },
    },

    /** The messages up to the floor are gone, all of them when it is null. */
    chatFloored(state, { payload }: PayloadAction<{ chatKey: ChatKey; floor: number | null }>) {
      const floor = payload.floor ?? Infinity;
      const stays = (id: number) => id > floor;
      keepUnread(state, payload.chatKey, stays);
      keepRefs(state, payload.chatKey, stays);
    },

    /** They are no longer listed. */
    chatsForgotten(state, { payload: keys }: PayloadAction<ChatKey[]>) {
      for (const key of keys) {
        state.byChat = state.byChat.delete(key);
        delete state.refsByChat[key];
        delete state.channels[key];
      }
    },

    closeChatRefs({ refsByChat }, { payload: key }: PayloadAction<ChatKey>) {
      delete refsByChat[key];
    },

    dismissRef(state, { payload }: PayloadAction<MessageRef>) {
      keepRefs(state, payload.chatKey, (id) => id !== payload.messageId);
    },
  },
});

export const unreadActions = slice.actions;

const isChange = isAnyOf(
  unreadActions.addMessage,
  unreadActions.removeMessages,
  unreadActions.clearChat,
  unreadActions.chatFloored,
  unreadActions.chatsForgotten,
  unreadActions.closeChatRefs,
  unreadActions.dismissRef,
);

/** Of the counts in an answer those of channels in which nothing has been read or posted since the question. */
export const countsStillTrue = <Counts extends ChannelCounts>(
  counts: Counts,
  asked: UnreadState,
  now: UnreadState,
) => {
  const isTrue = (id: string) => {
    const key = chatKey(Number(id), 'channel');
    const isCounted = asked.channels[key] === now.channels[key];
    return isCounted && asked.settled.get(key) === now.settled.get(key);
  };
  return Object.fromEntries(Object.entries(counts).filter(([id]) => isTrue(id))) as Counts;
};

/** What changes the number of a channel's posts can't be repeated; `loadUnread` sees to that. */
export const isUnreadFact = (action: UnknownAction) =>
  isChange(action) &&
  !(unreadActions.clearChat.match(action) && action.payload.startsWith('channel:'));

export const unreadReducer = slice.reducer;
