import { isRecord } from '@/lib/isRecord';
import { request } from '@/lib/request';
import { chatKey, type ChatType } from '@/store/chatKey';
import { load } from '@/store/load';
import type { AppThunk } from '@/store/types';

import { chatsActions } from './slice';
import { stickyIdsOf } from './stickyIdsOf';

/** Loads the chat's pinned messages. */
export const loadChat =
  (chatId: number, chatType: ChatType): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const answer = request('getChat', { data: { chatId, chatType } }, { needsStatus: true });
    await dispatch(
      load(answer, ({ ok, fields: { data } }) => {
        if (!ok || !isRecord(data)) return [];
        const stickyMessageIds = stickyIdsOf(data);
        return [chatsActions.setSticky({ chatKey: chatKey(chatId, chatType), stickyMessageIds })];
      }),
    );
  };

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
    const pinned = () => getState().chats.sticky[key] ?? [];
    const store = (stickyMessageIds: number[]) =>
      dispatch(chatsActions.setSticky({ chatKey: key, stickyMessageIds }));
    const others = () => pinned().filter((id) => id !== messageId);
    const place = pinned().indexOf(messageId);
    const isNews = pin !== place >= 0;

    if (isNews) store(pin ? [...pinned(), messageId] : others());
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
    // Somebody else has pinned too, and only the server knows in which order.
    if (isContested) void dispatch(loadChat(chatId, chatType));
    if (reply?.fields.status === true) return true;

    // Other pins may have changed in the meantime and stay as they are.
    const unpinned = [...others().slice(0, place), messageId, ...others().slice(place)];
    if (isNews) store(pin ? others() : unpinned);
    return false;
  };
