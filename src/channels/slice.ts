/*
 * Holds what is known of channels: the user's own list, information and staff by channel id, and
 * comment counts by post id. A channel can be in the list and in infoById at once, so pins and
 * edits go through patch, which writes to both. Reducers that take in whole answers compare them
 * with what is held first and keep the old reference when they are equal, so selectors see no
 * change.
 */
import { createSlice, isAnyOf, type PayloadAction } from '@reduxjs/toolkit';

import { isEqual } from '@/lib/isEqual';

import type { Channel, ChannelRoleEntry } from './types';

interface ChannelsState {
  /** The user's own, in the server's order. */
  channels: Channel[];
  /** The first request for them was answered or failed, so nobody need wait any longer. */
  channelsLoaded: boolean;
  infoById: Record<number, Channel>;
  rolesByChannel: Record<number, ChannelRoleEntry[]>;
  commentCountByPost: Record<number, number>;
}

type ChannelIdentity = Pick<Channel, 'id' | 'title' | 'description' | 'avatar' | 'commentsAllowed'>;

const initialState: ChannelsState = {
  channels: [],
  channelsLoaded: false,
  infoById: {},
  rolesByChannel: {},
  commentCountByPost: {},
};

/** A channel may be held twice: in the user's own list and by its information. */
const patch = ({ channels, infoById }: ChannelsState, id: number, fields: Partial<Channel>) => {
  // Either copy may be absent, and with neither the call does nothing. The held objects are Immer
  // drafts, so assigning to them in place is allowed here.
  for (const held of [channels.find((channel) => channel.id === id), infoById[id]]) {
    if (held) Object.assign(held, fields);
  }
};

// Screens ask again whenever they open; an answer that brings nothing new draws nothing again.
const slice = createSlice({
  name: 'channels',
  initialState,
  reducers: {
    setChannels(state, { payload }: PayloadAction<Channel[]>) {
      // Only the list is compared; the flag below is set in any case, since an equal or empty
      // answer is an answer too.
      if (!isEqual(state.channels, payload)) state.channels = payload;
      state.channelsLoaded = true;
    },

    // For a request that failed: waiting ends, and the list that is held stays as it is.
    markChannelsLoaded(state) {
      state.channelsLoaded = true;
    },

    // Merges by post: { 1: 4 } put into { 1: 2, 7: 3 } gives { 1: 4, 7: 3 }.
    setCommentCounts(state, { payload }: PayloadAction<Record<number, number>>) {
      Object.assign(state.commentCountByPost, payload);
    },

    setCommentCount(state, { payload }: PayloadAction<{ postId: number; commentCount: number }>) {
      state.commentCountByPost[payload.postId] = payload.commentCount;
    },

    setChannelInfo(state, { payload }: PayloadAction<Channel>) {
      const { infoById } = state;
      if (!isEqual(infoById[payload.id], payload)) infoById[payload.id] = payload;
    },

    /** It doesn't exist any more. */
    channelLost(state, { payload: id }: PayloadAction<number>) {
      state.channels = state.channels.filter((channel) => channel.id !== id);
      delete state.infoById[id];
    },

    setSticky(
      state,
      {
        payload: { channelId, stickyPostId },
      }: PayloadAction<{ channelId: number; stickyPostId: number | null }>,
    ) {
      patch(state, channelId, { stickyPostId });
    },

    patchChannelIdentity(state, { payload }: PayloadAction<ChannelIdentity>) {
      const { id, title, description, avatar, commentsAllowed } = payload;
      patch(state, id, { title, description, avatar, commentsAllowed });
    },

    setSubscribed(state, { payload }: PayloadAction<{ channelId: number; isSubscribed: boolean }>) {
      // Touches the information alone, as the entries of the user's own list don't tell of
      // subscription. Without information there is nothing to mark.
      const info = state.infoById[payload.channelId];
      if (info) info.isSubscribed = payload.isSubscribed;
    },

    setChannelRoles(
      state,
      {
        payload: { channelId, roles },
      }: PayloadAction<{ channelId: number; roles: ChannelRoleEntry[] }>,
    ) {
      const { rolesByChannel } = state;
      if (!isEqual(rolesByChannel[channelId], roles)) rolesByChannel[channelId] = roles;
    },
  },
});

export const channelsActions = slice.actions;

/**
 * Matches the actions of this slice that carry channel data; markChannelsLoaded, which has no
 * payload, is left out. The list is kept by hand, so a new reducer isn't matched until it is
 * added.
 */
export const isChannelFact = isAnyOf(
  channelsActions.setChannels,
  channelsActions.setCommentCounts,
  channelsActions.setCommentCount,
  channelsActions.setChannelInfo,
  channelsActions.channelLost,
  channelsActions.setSticky,
  channelsActions.patchChannelIdentity,
  channelsActions.setSubscribed,
  channelsActions.setChannelRoles,
);

export const channelsReducer = slice.reducer;
