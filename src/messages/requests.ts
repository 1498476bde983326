import { hasGone } from '@/chats/hasGone';
import { boundaryFromCount, boundaryFromIds } from '@/chats/unread/boundary';
import { noteReading } from '@/chats/unread/requests';
import { unreadActions } from '@/chats/unread/slice';
import { notice, request } from '@/lib/request';
import { isOutdated } from '@/lib/untilAnswered';
import type { OutgoingMedia } from '@/media/uploads/types';
import { loadUnknownUsers } from '@/people/requests';
import { chatKey, type ChatKey, type ChatType } from '@/store/chatKey';
import { load } from '@/store/load';
import type { AppThunk, RootState } from '@/store/types';

import { asMessage, isThere } from './readers';
import { editSucceeded } from './rights';
import { sharedPostCard } from './sharedPost';
import { messagesActions } from './slice';
import { trimMessage } from './splitMessage';
import type { Mention, Message } from './types';

export const HISTORY_PAGE_SIZE = 50;

export interface HistoryPage {
  /** With what the server still lists as deleted. */
  messages: Message[];
  hasMore: boolean;
  /** Without it, a message that isn't there needn't be deleted. */
  isReadable: boolean;
}

interface HistoryAnswer {
  /** Null when it doesn't come. */
  page: HistoryPage | null;
  /** Asking again would bring nothing else. */
  decided: boolean;
}

/** The newest page, or the one before the given message. */
export const requestHistory = async (
  chatId: number,
  chatType: ChatType,
  fromMessageId = 0,
): Promise<HistoryAnswer> => {
  const { ok, decided, raw, fields } = await request('getChatHistory', {
    chatId,
    fromMessageId,
    limit: HISTORY_PAGE_SIZE,
    chatType,
    withoutDeleted: true,
    reactions: true,
  });
  const list: unknown = Array.isArray(raw) ? raw : fields.messages;
  if (!ok || !Array.isArray(list)) return { page: null, decided: !ok && decided };
  const messages = list.map(asMessage).filter((message) => message !== undefined);
  const hasMore = list.length >= HISTORY_PAGE_SIZE;
  return { page: { messages, hasMore, isReadable: messages.length === list.length }, decided };
};

/** `fromMessageId` is the oldest message that the chat holds. Tells whether asking again would help no further. */
export const loadHistory =
  (chatId: number, chatType: ChatType, fromMessageId?: number): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const key = chatKey(chatId, chatType);
    const answer = await dispatch(
      load(requestHistory(chatId, chatType, fromMessageId), ({ page, decided }, since) => {
        if (!decided || hasGone(key, since)) return [];
        const held = getState().messages.byChat.get(key);
        // When the chat has begun anew, the page would leave a hole after it.
        if (fromMessageId && !(held?.loaded && held.entities.has(fromMessageId))) return [];
        if (!page) return [messagesActions.historyRefused({ chatKey: key })];
        const messages = page.messages.filter(isThere);
        return [messagesActions.historyLoaded({ chatKey: key, messages, hasMore: page.hasMore })];
      }),
    );
    if (!answer?.page) return !!answer?.decided;
    void dispatch(loadUnknownUsers(authorsOf(answer.page.messages)));
    return !!getState().messages.byChat.get(key)?.loaded;
  };

/** Who wrote the messages, and the posts that they share. */
const authorsOf = (messages: Message[]) =>
  messages.flatMap(({ from, attachments }) => [from, sharedPostCard(attachments)?.authorId]);

/** `pinBoundary` remembers where the unread messages began, before they count as read. */
export const readChat =
  (chatId: number, chatType: ChatType, { pinBoundary = false } = {}): AppThunk =>
  (dispatch, getState) => {
    const key = chatKey(chatId, chatType);
    notice('readChat', { chatId, chatType });
    noteReading();
    const messageId = pinBoundary ? firstUnread(getState(), key) : null;
    if (messageId !== null) dispatch(unreadActions.setBoundary({ chatKey: key, messageId }));
    const sent = getState().messages.byChat.get(key)?.ids ?? [];
    dispatch(unreadActions.clearChat(key, Math.max(0, ...sent)));
  };

const firstUnread = ({ messages, unread }: RootState, key: ChatKey) => {
  const chat = messages.byChat.get(key);
  if (!chat || !unread.live) return null;
  if (!key.startsWith('channel:')) return boundaryFromIds(unread.byChat.get(key), chat.ids);
  const posts = chat.ids.filter((id) => !chat.entities.get(id)?.deletedAt);
  return boundaryFromCount(posts.reverse(), unread.channels[key]);
};

interface EditOptions {
  /** For messages that have photos or videos. */
  allowEmpty?: boolean;
  media?: OutgoingMedia[];
  /** Only when it changes. */
  noPreview?: boolean;
}

/**
 * Tells whether the server took the edit, as far as its fate still matters: the user may have edited the message again.
 * The message itself changes with the server's event.
 */
export const editMessage =
  (
    messageId: number,
    text: string,
    mentions: Mention[] = [],
    { allowEmpty = false, media = [], noPreview }: EditOptions = {},
  ): AppThunk<Promise<boolean>> =>
  async () => {
    const trimmed = trimMessage({ text, mentions });
    if (!trimmed.text && !allowEmpty) return false;
    const fields = {
      messageId,
      text: trimmed.text,
      ...(trimmed.mentions && { mentions: trimmed.mentions }),
      ...(media.length && { media }),
      ...(noPreview !== undefined && { noPreview }),
    };
    const { raw, unheard } = await request('messageEdit', fields);
    // New photos are only in this edit.
    const mayBeOutdated = unheard && !media.length;
    return editSucceeded(raw) || (mayBeOutdated && isOutdated({ type: 'messageEdit', ...fields }));
  };
