import { pause } from '@/lib/pause';
import { isRecord } from '@/lib/readers';
import { request } from '@/lib/request';
import { parseChatKey } from '@/store/chatKey';
import { load } from '@/store/load';
import { needed } from '@/store/needed';
import type { AppThunk } from '@/store/types';
import { refreshAround } from '@/sync/catchUp/refreshPages';

import { chatKeyOf, messagesActions } from '../slice';
import type { ReactionSummary } from '../types';
import type { ReactionKey } from './available';
import { orderOf, ownReactions } from './given';
import { parseReactorsPage, type ReactorsPage } from './reactors';

/** The comment thread of a post or a story; reactions on it are those on the post. */
interface ThreadRef {
  chatId: number;
  chatType: 'external-resource';
}

const REACTORS_PAGE_SIZE = 50 as const;

const summaryOf = (record: unknown) =>
  isRecord(record) && record.reactions != null ? (record as ReactionSummary) : null;

const lookAt = needed(refreshAround);

const ANSWER_MS = 300;
/** To the user's own reactions, by message. */
const answers = new Map<number, Promise<unknown>>();
/** Events that wait for them: the last one tells all. */
const waiting = new Map<number, () => void>();

/** The event tells only the counts: shown before the answer, one tap would change the chips twice. */
export const withOwnReaction = (messageId: number, show: () => void) => {
  const showLast = () => {
    if (waiting.get(messageId) !== show) return;
    waiting.delete(messageId);
    show();
  };
  waiting.set(messageId, show);
  const answer = answers.get(messageId);
  if (answer) void Promise.race([answer, pause(ANSWER_MS)]).then(showLast);
  else showLast();
};

export const setMessageReaction =
  (
    messageId: number,
    reactionName: ReactionKey,
    mode: 'replace' | 'toggle' = 'replace',
  ): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const answer = request('setMessageReaction', {
      messageId,
      reactionName,
      ...(mode === 'toggle' && { mode }),
    });
    answers.set(messageId, answer);
    const reply = await dispatch(
      load(answer, ({ raw }) => {
        const summary = summaryOf(raw);
        if (!summary) return [];
        const { reactions, userReaction, reactionsOrder } = summary;
        return [
          messagesActions.reacted({
            messageId,
            reactions,
            userReaction,
            userReactions: ownReactions(summary),
            reactionsOrder: orderOf(reactionsOrder),
          }),
        ];
      }),
    );
    if (answers.get(messageId) === answer) answers.delete(messageId);
    const key = reply?.unheard && chatKeyOf(getState().messages, messageId);
    // A second time would take it back, so that the message is looked at instead.
    if (key) await dispatch(lookAt({ ...parseChatKey(key), messageId }));
  };

type ReactorsThunk = AppThunk<Promise<ReactorsPage | null>>;

/** With a reaction, only those who chose it. Null when it fails, as for all that follow. */
export const getMessageReactors =
  (
    messageId: number,
    offset = 0,
    limit = REACTORS_PAGE_SIZE,
    reaction?: ReactionKey,
  ): ReactorsThunk =>
  async () => {
    const fields = { messageId, offset, limit, reaction };
    return parseReactorsPage((await request('getMessageReactors', fields)).raw);
  };

export const getChatReactors =
  (
    chatId: number,
    chatType: ThreadRef['chatType'],
    offset = 0,
    limit = REACTORS_PAGE_SIZE,
    reaction?: ReactionKey,
  ): ReactorsThunk =>
  async () => {
    const fields = { chatId, chatType, offset, limit, reaction };
    return parseReactorsPage((await request('getChatReactors', fields)).raw);
  };

/** Null takes the user's reaction back. */
export const setChatReaction =
  (
    chatId: number,
    chatType: ThreadRef['chatType'],
    reactionName: ReactionKey | null,
  ): AppThunk<Promise<ReactionSummary | null>> =>
  async () => {
    const { raw } = await request('setChatReaction', { chatId, chatType, reactionName });
    return summaryOf(raw);
  };

export const getChatReactions =
  (chatId: number, chatType: ThreadRef['chatType']): AppThunk<Promise<ReactionSummary | null>> =>
  async () => {
    const { raw } = await request('getChatReactions', { chatId, chatType });
    return summaryOf(raw);
  };

/** By chat id; chats that the server tells nothing about are left out. Null when it is worth asking again. */
export const getChatReactionsMulti =
  (list: ThreadRef[]): AppThunk<Promise<Map<number, ReactionSummary> | null>> =>
  async () => {
    const found = new Map<number, ReactionSummary>();
    if (!list.length) return found;
    const { raw, decided } = await request('getChatReactionsMulti', { list });
    if (!Array.isArray(raw)) return decided ? found : null;
    list.forEach(({ chatId }, i) => {
      const summary = summaryOf(raw[i]);
      if (summary) found.set(chatId, summary);
    });
    return found;
  };
