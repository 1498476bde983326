/*
 * Asks the server to delete chats and applies what it confirms. deleteChat hands the confirmed
 * floor to forgetDeletedChat; if the request goes unheard, it asks for the deletions known to the
 * server and accepts only one that covers what was held at the start. reconcileDeletedChats puts
 * the same question for all deletable chats held here and leaves each entry to
 * applyMissedDeletion.
 */
import { asFlag, asRecord, type Fields, orNull } from '@/lib/readers';
import { request } from '@/lib/request';
import { untilLearnt } from '@/lib/untilAnswered';
import { type Brought, changeFor } from '@/store/change';
import { chatKey, type ChatKey } from '@/store/chatKey';
import { needed } from '@/store/needed';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk, RootState } from '@/store/types';

import { applyMissedDeletion, forgetDeletedChat } from './forgetDeletedChat';
import { heldDeletableRefs, parseDeletedChats, parseFloor, type DeletableChatType } from './rules';

/** `forBothApplied` tells whether the peer's copy went too, null when the server didn't say. */
const DELETION = { mid: parseFloor, forBothApplied: orNull(asFlag) };
const asDeletion = asRecord(DELETION);

/**
 * Without a preview 0 takes part, so an empty chat gives 0, and ids 119 and -1 give 119.
 */
const newestIn = ({ chats, messages }: RootState, key: ChatKey) =>
  Math.max(chats.previews.get(key)?.id ?? 0, ...(messages.byChat.get(key)?.ids ?? []));

/**
 * When nobody answers, the server is asked whether it has deleted what was there. Sent again, it would take along what
 * has been written since.
 */
export const deleteChat =
  (
    chatId: number,
    chatType: DeletableChatType,
    forBoth: boolean,
  ): AppThunk<Promise<Brought<Fields<typeof DELETION>>>> =>
  async (dispatch, getState) => {
    // Taken before the request: a message arriving meanwhile would raise it above the floor of a
    // deletion that did happen.
    const newest = newestIn(getState(), chatKey(chatId, chatType));
    const attempt = changeFor(
      'deleteChat',
      { chatId, chatType, ...(forBoth && chatType === 'user' && { forBoth }) },
      asDeletion,
      ({ mid }) => forgetDeletedChat(chatId, chatType, mid, 'here'),
    );
    const outcome = await attempt(dispatch, getState);
    if (!outcome.unheard) return outcome;
    const isSameSession = sessionMark(getState);
    const chats = await untilLearnt(async () => {
      const reply = await request('getDeletedChats', { chats: [{ chatId, chatType }] });
      return parseDeletedChats(reply.raw) ?? (reply.decided ? [] : undefined);
    }, isSameSession);
    const deleted = chats?.find(({ id }) => id === chatId);
    // With 120 as the newest id, a floor of 100 belongs to an earlier deletion and proves nothing.
    // The session is checked again because it may have changed during the wait.
    if (!deleted || deleted.floor < newest || !isSameSession()) return outcome;
    dispatch(forgetDeletedChat(chatId, chatType, deleted.floor, 'here'));
    return { ...outcome, ok: true, mid: deleted.floor, forBothApplied: null };
  };

/** Learns of deletions made elsewhere while this device was away. */
export const reconcileDeletedChats = needed(() => async (dispatch, getState) => {
  const { chats, messages } = getState();
  for (const portion of heldDeletableRefs(chats.items.toArray(), messages.byChat.keys())) {
    const reply = await request('getDeletedChats', { chats: portion });
    const deleted = reply.ok ? parseDeletedChats(reply.raw) : null;
    // Stops at the first portion without a readable answer; the portions before it stay applied.
    if (!deleted) return reply.decided;
    for (const ref of deleted) dispatch(applyMissedDeletion(ref));
  }
  return true;
});
