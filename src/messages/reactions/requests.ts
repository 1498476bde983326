import { isRecord } from '@/lib/isRecord';
import { request } from '@/lib/request';
import type { ChatRef, ChatType } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { messagesActions } from '../slice';
import type { ReactionSummary } from '../types';
import { parseReactorsPage, type ReactorsPage } from './reactors';
import { orderOf, ownReactions } from './rules';

const REACTORS_PAGE_SIZE = 50;

const summaryOf = (record: unknown) =>
  isRecord(record) && record.reactions != null ? (record as ReactionSummary) : null;

export const setMessageReaction =
  (
    messageId: number,
    reactionName: string,
    mode: 'replace' | 'toggle' = 'replace',
  ): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { raw } = await request('setMessageReaction', {
      messageId,
      reactionName,
      ...(mode === 'toggle' && { mode }),
    });
    const summary = summaryOf(raw);
    if (!summary) return;
    const { reactions, userReaction, reactionsOrder } = summary;
    dispatch(
      messagesActions.reacted({
        messageId,
        reactions,
        userReaction,
        userReactions: ownReactions(summary),
        reactionsOrder: orderOf(reactionsOrder),
      }),
    );
  };

type ReactorsThunk = AppThunk<Promise<ReactorsPage | null>>;

/** With a reaction, only those who chose it. Null when it fails, as for all that follow. */
const askForReactors =
  (type: string, target: object, offset: number, limit: number, reaction?: string): ReactorsThunk =>
  async () => {
    const page = { offset, limit, ...(reaction && { reaction }) };
    const { raw } = await request(type, { ...target, ...page });
    return parseReactorsPage(raw);
  };

export const getMessageReactors = (
  messageId: number,
  offset = 0,
  limit = REACTORS_PAGE_SIZE,
  reaction?: string,
) => askForReactors('getMessageReactors', { messageId }, offset, limit, reaction);

/** Of a comment thread, that is of its post or story. */
export const getChatReactors = (
  chatId: number,
  chatType: ChatType,
  offset = 0,
  limit = REACTORS_PAGE_SIZE,
  reaction?: string,
) => askForReactors('getChatReactors', { chatId, chatType }, offset, limit, reaction);

/** Null takes the user's reaction back. */
export const setChatReaction =
  (
    chatId: number,
    chatType: ChatType,
    reactionName: string | null,
  ): AppThunk<Promise<ReactionSummary | null>> =>
  async () => {
    const { raw } = await request('setChatReaction', { chatId, chatType, reactionName });
    return summaryOf(raw);
  };

export const getChatReactions =
  (chatId: number, chatType: ChatType): AppThunk<Promise<ReactionSummary | null>> =>
  async () => {
    const { raw } = await request('getChatReactions', { chatId, chatType });
    return summaryOf(raw);
  };

/** By chat id; chats that the server tells nothing about are left out. */
export const getChatReactionsMulti =
  (list: ChatRef[]): AppThunk<Promise<Map<number, ReactionSummary>>> =>
  async () => {
    const found = new Map<number, ReactionSummary>();
    if (!list.length) return found;
    const { raw } = await request('getChatReactionsMulti', { list });
    if (!Array.isArray(raw)) return found;
    list.forEach(({ chatId }, i) => {
      const summary = summaryOf(raw[i]);
      if (summary) found.set(chatId, summary);
    });
    return found;
  };
