import { chatsActions } from '@/chats/slice';
import { pause } from '@/lib/pause';
import { asRecord } from '@/lib/readers';
import { request } from '@/lib/request';
import { userRecords } from '@/lib/userStorage';
import { warnBg } from '@/lib/warnBg';
import { inAppNotifyActions } from '@/notifications/banner/slice';
import { chatFields, chatKey, parseChatKey } from '@/store/chatKey';
import { needed } from '@/store/needed';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk, RootState } from '@/store/types';
import { refreshAround } from '@/sync/catchUp/refreshPages';

import { doomed } from './doomed';
import { followDeletion, type MessageRef } from './followPreview';
import { messageDeleted } from './messageDeleted';
import { previewOf } from './previewFacts';
import { loadHistory } from './requests';
import { chatKeyOf } from './slice';

/** After that, the message leaves its chat here, whenever the server will hear of it. */
const SOON_MS = 1000;

/** In case the app ends before the server has heard of it. */
const records = userRecords('doomedMessage', asRecord(chatFields));

const messageIn = ({ messages }: RootState, { chatId, chatType, messageId }: MessageRef) =>
  messages.byChat.get(chatKey(chatId, chatType))?.entities.get(messageId);

/** The server doesn't delete it. */
const spared =
  (ref: MessageRef): AppThunk =>
  (dispatch, getState) => {
    const { chatId, chatType, messageId } = ref;
    const message = messageIn(getState(), ref);
    if (!message) return void dispatch(messageDeleted(ref));
    const key = chatKey(chatId, chatType);
    const preview = getState().chats.previews.get(key);
    if (!preview?.id || preview.id < messageId) {
      dispatch(chatsActions.setPreview({ chatKey: key, preview: previewOf(message) }));
    }
    dispatch(
      inAppNotifyActions.show({
        id: messageId,
        chatId,
        chatType,
        avatarUrl: null,
        fromName: `Не удалось удалить ${chatType === 'channel' ? 'пост' : 'сообщение'}`,
        text: 'Сервер отказал: всё осталось на месте',
        icon: 'alert-triangle',
      }),
    );
  };

const decide = needed((messageId: number) => async (dispatch, getState) => {
  const isSameSession = sessionMark(getState);
  const { ok, refused, retryable } = await request('messageDelete', { messageId });
  const chat = doomed.get(messageId);
  if (!chat) return true;
  const ref = { ...chat, messageId };
  if (!ok && (!refused || retryable)) {
    // The chat list, which comes meanwhile, has it still.
    if (refused) void dispatch(followDeletion(ref));
    return false;
  }
  doomed.delete(messageId);
  if (!ok) {
    // It may be gone all the same, since an earlier request or another device was first.
    const { chatId, chatType } = chat;
    const isLoaded = getState().messages.byChat.get(chatKey(chatId, chatType))?.loaded;
    const isKnown = await dispatch(isLoaded ? refreshAround(ref) : loadHistory(chatId, chatType));
    if (!isSameSession()) return true;
    if (!isKnown) {
      doomed.set(messageId, chat);
      return false;
    }
  }
  records.drop(getState().auth.userId!, String(messageId));
  dispatch(ok ? messageDeleted(ref) : spared(ref));
  return true;
});

/**
 * Deletes a message for everybody, on a dead line as soon as there is another. Tells whether it has left its chat
 * here; should the server refuse later, it comes back, and the user hears of it.
 */
export const deleteMessage =
  (messageId: number): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const { auth, messages } = getState();
    const key = chatKeyOf(messages, messageId);
    // Its chat is being loaded anew.
    if (!key || auth.userId === null) return (await request('messageDelete', { messageId })).ok;
    const chat = parseChatKey(key);
    const ref = { ...chat, messageId };
    doomed.set(messageId, chat);
    records.keep(auth.userId, String(messageId), chat);
    await Promise.race([dispatch(decide(messageId)), pause(SOON_MS)]);
    if (doomed.has(messageId)) dispatch(messageDeleted(ref));
    return !messageIn(getState(), ref);
  };

/** With each connection, before anything is asked that may bring the messages back. */
export const resumeDeletions = (): AppThunk => (dispatch) => {
  for (const messageId of doomed.keys()) void dispatch(decide(messageId));
};

/** Goes on with what the last run of the app couldn't finish. Never fails. */
export const restoreDeletions = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const isSameSession = sessionMark(getState);
  const { userId } = getState().auth;
  if (userId === null) return;
  try {
    const kept = await records.readAll(userId);
    if (!isSameSession()) return;
    for (const { name, record: chat } of kept) {
      const messageId = Number(name);
      doomed.set(messageId, chat);
      dispatch(messageDeleted({ ...chat, messageId }));
    }
  } catch (error) {
    warnBg('deletions.restore', error);
  }
};
