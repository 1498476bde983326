import { SAVED_CHAT_PRESENTATION } from '@/chats/chatLabels';
import type { UserSearchHit } from '@/people/types';
import { selectMyUserId } from '@/session/selectors';
import { chatKey } from '@/store/chatKey';
import { createAppSelector } from '@/store/createAppSelector';

import type { ChatListRow } from './chatRow';
import { createChatList } from './createChatList';

/** The pinned chats first, then the newest. */
export const selectChatList = createChatList();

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
