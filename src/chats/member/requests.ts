import type { UnknownAction } from '@reduxjs/toolkit';

import { request } from '@/lib/request';
import { chatKey, type ChatKey, type ChatRef, type ChatType } from '@/store/chatKey';
import { load } from '@/store/load';
import type { AppThunk } from '@/store/types';

import { asMemberStatus, chatKeysFromList } from './readers';
import { chatMemberActions } from './slice';
import { loadUnread } from '../unread/requests';
import { unreadActions } from '../unread/slice';

type Load = AppThunk<Promise<void>>;

/** Asks which chats of the list are marked. Only a list answers that. */
const loadMarks =
  (type: 'getMutedChats' | 'getPinnedChats', replace: (keys: ChatKey[]) => UnknownAction): Load =>
  async (dispatch, getState) => {
    const chats = getState()
      .chats.items.toArray()
      .flatMap(({ id: chatId, type: chatType }) =>
        chatType === 'external-resource' ? [] : [{ chatId, chatType }],
      );
    if (!chats.length) return;
    await dispatch(
      load(request(type, { chats }), ({ ok, raw }) => {
        const keys = ok && chatKeysFromList(raw);
        return keys ? [replace(keys)] : [];
      }),
    );
  };

export const loadMutedChats = () => loadMarks('getMutedChats', chatMemberActions.setMutedKeys);

export const loadPinnedChats = () => loadMarks('getPinnedChats', chatMemberActions.setPinnedKeys);

const updateSettings =
  (
    { chatId, chatType }: ChatRef,
    settings: { disableNotifications: boolean } | { pinned: boolean },
    applied: ReturnType<typeof chatMemberActions.setMuted | typeof chatMemberActions.setPinned>,
    reload: () => Load,
  ): Load =>
  async (dispatch) => {
    const isSame = ({ type, payload }: UnknownAction) =>
      type === applied.type &&
      (payload as { chatKey: ChatKey }).chatKey === applied.payload.chatKey;
    let meanwhile: readonly UnknownAction[] = [];
    const answer = request('updateChatMemberSettings', { chatId, chatType, settings });
    await dispatch(
      load(answer, ({ ok }, since) => {
        if (!ok) return [];
        meanwhile = since;
        return [applied];
      }),
    );
    // Only the server knows whether it took a message for a muted one.
    if (
      chatMemberActions.setMuted.match(applied) &&
      meanwhile.some(unreadActions.addMessage.match)
    ) {
      void dispatch(loadUnread());
    }
    // Another device has changed it too, and only the server knows who was last.
    if (meanwhile.some(isSame)) await dispatch(reload());
  };

export const setChatMuted = (chatId: number, chatType: ChatType, muted: boolean) =>
  updateSettings(
    { chatId, chatType },
    { disableNotifications: muted },
    chatMemberActions.setMuted({ chatKey: chatKey(chatId, chatType), muted }),
    loadMutedChats,
  );

export const setChatPinned = (chatId: number, chatType: ChatType, pinned: boolean) =>
  updateSettings(
    { chatId, chatType },
    { pinned },
    chatMemberActions.setPinned({ chatKey: chatKey(chatId, chatType), pinned }),
    loadPinnedChats,
  );

export const loadChatMuted =
  (chatId: number, chatType: ChatType): Load =>
  async (dispatch) => {
    await dispatch(
      load(request('getChatMemberSettings', { chatId, chatType }), ({ ok, fields }) => {
        const muted = fields.disableNotifications;
        if (!ok || typeof muted !== 'boolean') return [];
        return [chatMemberActions.setMuted({ chatKey: chatKey(chatId, chatType), muted })];
      }),
    );
  };

export const loadChatMemberStatus =
  (chatId: number, chatType: ChatType): Load =>
  async (dispatch) => {
    await dispatch(
      load(request('getChatMemberStatus', { chatId, chatType }), ({ ok, raw }) => {
        const status = ok && asMemberStatus(raw);
        if (!status) return [];
        return [chatMemberActions.setStatus({ chatKey: chatKey(chatId, chatType), status })];
      }),
    );
  };

/** The server answers with an event, on which the chat's status is loaded anew. */
export const blockUser =
  (userId: number): Load =>
  async () => {
    await request('blockUser', { userId });
  };

export const unblockUser =
  (userId: number): Load =>
  async () => {
    await request('unBlockUser', { userId });
  };
