import { isOpen } from '@/chats/slice';
import { chatKey } from '@/store/chatKey';
import type { RootState } from '@/store/types';

import type { ChannelRole, ChannelRoleEntry } from './types';

const NO_ROLES: ChannelRoleEntry[] = [];

export const selectChannelsLoaded = ({ channels }: RootState) => channels.channelsLoaded;

/** From the user's own list. */
export const selectChannelById =
  (channelId: number) =>
  ({ channels }: RootState) =>
    channels.channels.find(({ id }) => id === channelId);

export const selectChannelInfo =
  (channelId: number) =>
  ({ channels }: RootState) =>
    channels.infoById[channelId];

/** The user's own entry knows more than the information that everybody gets. */
export const selectChannel = (channelId: number) => (state: RootState) =>
  selectChannelById(channelId)(state) ?? selectChannelInfo(channelId)(state);

/** The user's own; null for a plain reader, and while it isn't known. */
export const selectChannelRole =
  (channelId: number) =>
  (state: RootState): ChannelRole | null =>
    selectChannelById(channelId)(state)?.role ?? selectChannelInfo(channelId)(state)?.role ?? null;

/** Whoever looks at a channel hears of its posts. For those who haven't subscribed they are no news. */
export const selectIsOnlooker = (channelId: number) => (state: RootState) => {
  const key = chatKey(channelId, 'channel');
  const info = selectChannelInfo(channelId)(state);
  const isLooking = !!info || isOpen(state.chats, key);
  const isFollowing = info?.isSubscribed || selectChannelRole(channelId)(state);
  return isLooking && !isFollowing && !state.chats.items.get(key);
};

export const selectChannelRoles =
  (channelId: number) =>
  ({ channels }: RootState) =>
    channels.rolesByChannel[channelId] ?? NO_ROLES;

export const selectPostCommentCount =
  (postId: number) =>
  ({ channels }: RootState) =>
    channels.commentCountByPost[postId];
