import { isRecord } from '@/lib/readers';
import { confirmed, request } from '@/lib/request';
import { chatKey, type ChatType } from '@/store/chatKey';
import { load } from '@/store/load';
import { needed } from '@/store/needed';
import type { AppThunk } from '@/store/types';

import { stickyIdsOf } from './readers';
import { chatsActions } from './slice';

/** Loads the chat's pinned messages. */
export const loadChat = needed((chatId: number, chatType: ChatType) => async (dispatch) => {
  const answer = request('getChat', { data: { chatId, chatType } }, confirmed);
  const reply = await dispatch(
    load(answer, ({ ok, fields: { data } }) => {
      if (!ok || !isRecord(data)) return [];
      const stickyMessageIds = stickyIdsOf(data);
      return [chatsActions.setSticky({ chatKey: chatKey(chatId, chatType), stickyMessageIds })];
    }),
  );
  return !!reply?.decided;
});

/** Pins or unpins a message, at once here and taken back when the server doesn't confirm it. */
export const setSticky =
  (
    chatId: number,
    chatType: ChatType,
    messageId: number,
    pin: boolean,
  ): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const key = chatKey(chatId, chatType);
    const place = getState().chats.sticky[key]?.indexOf(messageId) ?? -1;
    const isNews = pin !== place >= 0;
    const move = (to: number) =>
      dispatch(chatsActions.pinMoved({ chatKey: key, messageId, place: to }));

    if (isNews) move(pin ? Infinity : -1);
    const sticky = pin ? { add: messageId } : { remove: messageId };
    let isContested = false;
    const reply = await dispatch(
      load(request('updateChat', { data: { chatId, chatType, sticky } }), (_, since) => {
        isContested = since.some(
          (fact) => chatsActions.setSticky.match(fact) && fact.payload.chatKey === key,
        );
        return [];
      }),
    );
    const isDone = reply?.fields.status === true;
    if (!isDone && isNews) move(place);
    // Only the server knows what came last when somebody else has pinned too, and what is true when it is silent.
    const isKnown = reply?.ok || reply?.refused;
    if (isContested || !isKnown) void dispatch(loadChat(chatId, chatType));
    return isDone;
  };
