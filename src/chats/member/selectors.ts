/*
 * Looks up the user's standing in a chat and derives whether they may write there.
 */
import type { ChatKey } from '@/store/chatKey';
import type { RootState } from '@/store/types';

export const selectChatMember =
  (key: ChatKey) =>
  ({ chatMember }: RootState) =>
    chatMember.byChat[key];

/** What the server hasn't forbidden is allowed. */
export const selectCanSend = (key: ChatKey) => (state: RootState) => {
  const status = selectChatMember(key)(state);
  // Only an explicit false forbids; undefined and an empty error list don't.
  return !status?.errors?.length && status?.canSendMessages !== false;
};
