import { hasGone } from '@/chats/hasGone';
import { messageDeleted } from '@/messages/messageDeleted';
import { isThere } from '@/messages/readers';
import { loadHistory } from '@/messages/requests';
import { messagesActions } from '@/messages/slice';
import { loadUnknownUsers } from '@/people/requests';
import { chatKey, type ChatKey, type ChatRef, type ChatType, parseChatKey } from '@/store/chatKey';
import { load } from '@/store/load';
import type { AppThunk } from '@/store/types';

import { forgetCursor, moveCursor, rememberedCursor, syncStart } from './cursors';
import { newsOfMessages } from './newsOfMessages';
import { requestDiffs, type SyncDiff } from './requestDiffs';

const SYNC_MAX_FOLLOW_PAGES = 5;

const keyOf = ({ chatId, chatType }: ChatRef) => chatKey(chatId, chatType);

/** Tells only whether to go on from where the chat stands now. */
const overtaken = (diff: SyncDiff): SyncDiff => {
  const hasMore = rememberedCursor(keyOf(diff)) !== undefined;
  return { ...diff, messages: [], hasMore, resetRequired: false };
};

/** Asks what each chat has missed since its cursor, and stores the first page of it. */
const loadDiffs =
  (keys: readonly ChatKey[]): AppThunk<Promise<SyncDiff[]>> =>
  async (dispatch, getState) => {
    const cursors = keys.flatMap((key) => {
      const chat = getState().messages.byChat.get(key);
      // The first page leaves no gap.
      if (!chat?.loaded) forgetCursor(key);
      const sinceOrder = chat?.loaded ? syncStart(key, chat) : 0;
      return sinceOrder ? [{ ...parseChatKey(key), sinceOrder }] : [];
    });
    if (!cursors.length) return [];
    let diffs: SyncDiff[] = [];
    const loading = load(requestDiffs(cursors), (answers, since) => {
      const isStored = (diff: SyncDiff) => {
        const key = keyOf(diff);
        const isHeld = getState().messages.byChat.get(key)?.loaded && !hasGone(key, since);
        return diff.isMissing || (isHeld && moveCursor(key, diff));
      };
      diffs = answers.map((diff) => (isStored(diff) ? diff : overtaken(diff)));
      return diffs.flatMap((diff) => {
        const messages = diff.messages.filter(isThere);
        return [
          messagesActions.syncMerged({ chatKey: keyOf(diff), messages }),
          ...newsOfMessages(getState(), diff, messages),
        ];
      });
    });
    await dispatch(loading);
    for (const { chatId, chatType, messages } of diffs) {
      for (const { id, deletedAt } of messages) {
        if (deletedAt) dispatch(messageDeleted({ chatId, chatType, messageId: id }));
      }
    }
    void dispatch(
      loadUnknownUsers(diffs.flatMap(({ messages }) => messages.map(({ from }) => from))),
    );
    return diffs;
  };

/** For a chat that can't be brought up to date piece by piece. */
export const startAfresh =
  ({ chatId, chatType }: ChatRef): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const key = chatKey(chatId, chatType);
    forgetCursor(key);
    dispatch(messagesActions.resetChat({ chatKey: key }));
    await dispatch(loadHistory(chatId, chatType));
  };

/** Asks for the rest page by page. */
const loadRest =
  (diff: SyncDiff, followed = 0): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const isTooMuch = diff.hasMore && followed === SYNC_MAX_FOLLOW_PAGES;
    if (diff.resetRequired || isTooMuch) return dispatch(startAfresh(diff));
    if (!diff.hasMore) return;
    const [next] = (await dispatch(loadDiffs([keyOf(diff)]))) ?? [];
    if (next) await dispatch(loadRest(next, followed + 1));
  };

/**
 * Loads what the chats have missed. Tells whether asking again would help no further: then a gap is left only
 * in chats about which the server says nothing.
 */
export const syncChats =
  (keys: readonly ChatKey[]): AppThunk<Promise<boolean>> =>
  async (dispatch) => {
    const diffs = (await dispatch(loadDiffs(keys))) ?? [];
    await Promise.all(diffs.map((diff) => dispatch(loadRest(diff))));
    const missing = diffs.filter(({ isMissing }) => isMissing);
    const unclear = new Set(missing.map(keyOf));
    return !keys.some((key) => rememberedCursor(key) && !unclear.has(key));
  };

export const syncChat = (chatId: number, chatType: ChatType) =>
  syncChats([chatKey(chatId, chatType)]);
