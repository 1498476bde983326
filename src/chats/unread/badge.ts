import { type ChatKey, isBadgeCountableChatKey } from '@/store/chatKey';
import { createAppSelector } from '@/store/createAppSelector';
import type { RootState } from '@/store/types';

/** Muted chats count too. */
export const selectUnreadChatsCount = createAppSelector(
  [({ unread }) => unread.byChat],
  (byChat) =>
    byChat.entries().filter(([key, ids]) => ids.length && isBadgeCountableChatKey(key)).length,
);

const selectBadgeLocalCount = createAppSelector(
  [selectUnreadChatsCount, ({ unread }) => unread.channels, ({ unread }) => unread.channelsInBadge],
  (chats, channels, channelsInBadge) =>
    channelsInBadge ? chats + Object.values(channels).filter((count) => count).length : chats,
);

const selectMutedUnreadCount = createAppSelector(
  [({ unread }) => unread, ({ chatMember }) => chatMember.muted],
  ({ byChat, channels, channelsInBadge }, muted) =>
    (Object.keys(muted) as ChatKey[]).filter((key) =>
      isBadgeCountableChatKey(key) ? byChat.get(key)?.length : channelsInBadge && channels[key],
    ).length,
);

/**
 * The number on the chats tab and on the app's icon. The server's leaves out muted chats, and doesn't yet know what
 * has been read here since.
 */
export const selectBadgeChatsCount = (state: RootState) => {
  const { badgeChats } = state.unread;
  const count = selectBadgeLocalCount(state);
  return badgeChats === null ? count : Math.min(badgeChats, count - selectMutedUnreadCount(state));
};
