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

/** Asks what each chat has missed since its cursor, and stores the first page of it. */
const loadDiffs =
  (keys: readonly ChatKey[]): AppThunk<Promise<SyncDiff[]>> =>
  async (dispatch, getState) => {
    const cursors = keys.flatMap((key) => {
      const chat = getState().messages.byChat.get(key);
      const sinceOrder = chat?.loaded ? syncStart(key, chat) : 0;
      return sinceOrder ? [{ ...parseChatKey(key), sinceOrder }] : [];
    });
    if (!cursors.length) return [];
    const loading = load(requestDiffs(cursors), (diffs) =>
      diffs.flatMap(({ chatId, chatType, messages }) => [
        messagesActions.syncMerged({ chatKey: chatKey(chatId, chatType), messages }),
        ...newsOfMessages(getState(), { chatId, chatType }, messages),
      ]),
    );
    const diffs = (await dispatch(loading)) ?? [];
    for (const diff of diffs) moveCursor(chatKey(diff.chatId, diff.chatType), diff);
    void dispatch(
      loadUnknownUsers(diffs.flatMap(({ messages }) => messages.map(({ from }) => from))),
    );
    return diffs;
  };

/** For a chat that can't be brought up to date piece by piece. */
const startAfresh =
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
    const [next] = (await dispatch(loadDiffs([chatKey(diff.chatId, diff.chatType)]))) ?? [];
    if (next) await dispatch(loadRest(next, followed + 1));
  };

/** Loads what the chats have missed. Tells whether nothing is missing any more. */
export const syncChats =
  (keys: readonly ChatKey[]): AppThunk<Promise<boolean>> =>
  async (dispatch) => {
    const diffs = (await dispatch(loadDiffs(keys))) ?? [];
    await Promise.all(diffs.map((diff) => dispatch(loadRest(diff))));
    return !keys.some(rememberedCursor);
  };

export const syncChat = (chatId: number, chatType: ChatType) =>
  syncChats([chatKey(chatId, chatType)]);
