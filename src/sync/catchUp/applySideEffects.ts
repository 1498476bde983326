import { chatsActions } from '@/chats/slice';
import type { ChatPreview } from '@/chats/types';
import { unreadActions } from '@/chats/unread/slice';
import { previewOf } from '@/messages/previewFacts';
import type { Message } from '@/messages/types';
import { loadUnknownUsers } from '@/people/requests';
import { chatKey, type ChatRef } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { positionOf } from './cursors';

const isNewer = (preview: ChatPreview | undefined, { date, id }: Message) =>
  !!preview && (preview.date - date || preview.id - id) > 0;

/**
 * What messages change outside their chat when they come late: its place in the list, what is unread, and
 * whom the client knows. Those up to the position `known` leave the place as it is.
 */
export const applySideEffects =
  (
    { chatId, chatType }: ChatRef,
    messages: readonly Message[],
    known = 0,
  ): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!messages.length) return;
    const key = chatKey(chatId, chatType);
    const { chats, unread, auth, chatMember } = getState();

    const newest = messages.reduce((a, b) => (positionOf(b) > positionOf(a) ? b : a));
    const order = positionOf(newest) || Math.floor(Date.now() / 1000);
    if (order > known && !isNewer(chats.previews.get(key), newest)) {
      dispatch(chatsActions.bump({ chatId, chatType, order, preview: previewOf(newest) }));
    }

    const counted = new Set(unread.byChat.get(key));
    const muted = !!chatMember.muted[key];
    for (const { id, from, unread: isUnread } of messages) {
      if (!isUnread || !from || from === auth.userId || counted.has(id)) continue;
      dispatch(unreadActions.addMessage({ chatKey: key, messageId: id, muted }));
    }

    await dispatch(loadUnknownUsers(messages.map(({ from }) => from)));
  };
