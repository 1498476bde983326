import { SAVED_CHAT_PRESENTATION } from '@/chats/chatLabels';
import type { UserSearchHit } from '@/people/types';
import { selectMyUserId } from '@/session/selectors';
import { type ChatKey, chatKey, isBadgeCountableChatKey } from '@/store/chatKey';
import { createAppSelector } from '@/store/createAppSelector';
import type { RootState } from '@/store/types';

import type { ChatListRow } from './chatRow';
import { createChatList } from './createChatList';

/** The pinned chats first, then the newest. */
export const selectChatList = createChatList();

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

const savedRow = (ownId: number): ChatListRow => ({
  key: chatKey(ownId, 'user'),
  chatId: ownId,
  chatType: 'user',
  isGroup: false,
  isChannel: false,
  isBot: false,
  ...SAVED_CHAT_PRESENTATION,
  preview: '',
  draftText: null,
  previewAuthor: null,
  previewDate: null,
  unreadCount: 0,
  hasMentions: false,
  muted: false,
  pinned: false,
});

/** Where a message can be forwarded to; the user's own chat comes first, even when it isn't listed. */
export const selectForwardTargets = createAppSelector(
  [selectChatList, selectMyUserId],
  (rows, ownId) => {
    const saved = rows.find((row) => row.saved) ?? (ownId !== null && savedRow(ownId));
    const others = rows.filter((row) => !row.saved && !row.isChannel);
    return saved ? [saved, ...others] : others;
  },
);

/** The people that the user has chats with, as a search would find them. */
export const selectKnownPeople = createAppSelector(
  [selectChatList, ({ users }) => users.entities],
  (rows, users) =>
    rows
      .filter((row) => row.chatType === 'user' && !row.saved)
      .map(({ chatId, title, avatar }): UserSearchHit => ({
        id: chatId,
        display_name: title,
        first_name: '',
        last_name: '',
        photo_small: avatar ?? '',
        handle: users.get(chatId)?.handle ?? null,
      })),
);
