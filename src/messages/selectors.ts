import type { ChatKey } from '@/store/chatKey';
import { createAppSelector } from '@/store/createAppSelector';
import type { RootState } from '@/store/types';

import { EMPTY_CHAT } from './chatMessages';
import { canStartEdit } from './rights';

/** A chat that was never loaded counts as an empty one whose messages are still on the server. */
export const selectLoadedChat =
  (key: ChatKey) =>
  ({ messages }: RootState) =>
    messages.byChat.get(key) ?? EMPTY_CHAT;

/** The oldest first. */
export const selectChatMessages = (key: ChatKey) =>
  createAppSelector([selectLoadedChat(key)], ({ ids, entities }) =>
    ids.map((id) => entities.get(id)!),
  );

export const selectChatHasMore = (key: ChatKey) => (state: RootState) =>
  selectLoadedChat(key)(state).hasMore;

/** Only then an empty chat is one, and what it shows can be read. */
export const selectHasPage = (key: ChatKey) => (state: RootState) => {
  const { loaded, isRefused } = selectLoadedChat(key)(state);
  return loaded && !isRefused;
};

export const selectMyLastEditableMessage = (key: ChatKey) =>
  createAppSelector(
    [selectLoadedChat(key), ({ auth }) => auth.userId],
    ({ ids, entities }, myUserId) => {
      for (let i = ids.length - 1; i >= 0; i--) {
        const message = entities.get(ids[i])!;
        if (canStartEdit(message, myUserId)) return message;
      }
      return null;
    },
  );
