import { selectIsOnlooker } from '@/channels/selectors';
import { chatsActions } from '@/chats/slice';
import { unreadActions } from '@/chats/unread/slice';
import { previewOf } from '@/messages/previewFacts';
import type { Message } from '@/messages/types';
import { isSilentCallLine } from '@/notifications/banner/rules';
import { chatKey, type ChatRef } from '@/store/chatKey';
import type { RootState } from '@/store/types';

import { positionOf } from './cursors';

/**
 * What messages that come late change outside their chat: its place in the list, and what is unread. Those up
 * to the position `known` leave the place as it is.
 */
export const newsOfMessages = (
  state: RootState,
  { chatId, chatType }: ChatRef,
  messages: readonly Message[],
  known = 0,
) => {
  if (!messages.length) return [];
  if (chatType === 'channel' && selectIsOnlooker(chatId)(state)) return [];
  const { unread, auth, chatMember } = state;
  const key = chatKey(chatId, chatType);
  const newest = messages.reduce((a, b) => (positionOf(b) > positionOf(a) ? b : a));
  const order = positionOf(newest) || Math.floor(Date.now() / 1000);

  const counted = new Set(unread.byChat.get(key));
  const muted = !!chatMember.muted[key];
  return [
    ...(order > known
      ? [chatsActions.bump({ chatId, chatType, order, preview: previewOf(newest) })]
      : []),
    ...messages
      .filter(({ from, unread: isUnread }) => isUnread && from && from !== auth.userId)
      .filter(({ id, attachments }) => !counted.has(id) && !isSilentCallLine(attachments))
      .map(({ id }) => unreadActions.addMessage({ chatKey: key, messageId: id, muted })),
  ];
};
