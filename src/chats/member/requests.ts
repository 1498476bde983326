import type { UnknownAction } from '@reduxjs/toolkit';

import { request } from '@/lib/request';
import { chatKey, type ChatKey, type ChatType } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { asMemberStatus, chatKeysFromList } from './readers';
import { chatMemberActions } from './slice';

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
    const reply = await request(type, { chats });
    const keys = reply.ok && chatKeysFromList(reply.raw);
    if (keys) dispatch(replace(keys));
  };

export const loadMutedChats = () => loadMarks('getMutedChats', chatMemberActions.setMutedKeys);

export const loadPinnedChats = () => loadMarks('getPinnedChats', chatMemberActions.setPinnedKeys);

const updateSettings =
  (
    chatId: number,
    chatType: ChatType,
    settings: { disableNotifications: boolean } | { pinned: boolean },
    applied: UnknownAction,
  ): Load =>
  async (dispatch, getState) => {
    const reply = await request('updateChatMemberSettings', { chatId, chatType, settings });
    if (reply.ok) dispatch(applied);
  };

export const setChatMuted = (chatId: number, chatType: ChatType, muted: boolean) =>
  updateSettings(
    chatId,
    chatType,
    { disableNotifications: muted },
    chatMemberActions.setMuted({ chatKey: chatKey(chatId, chatType), muted }),
  );

export const setChatPinned = (chatId: number, chatType: ChatType, pinned: boolean) =>
  updateSettings(
    chatId,
    chatType,
    { pinned },
    chatMemberActions.setPinned({ chatKey: chatKey(chatId, chatType), pinned }),
  );

export const loadChatMuted =
  (chatId: number, chatType: ChatType): Load =>
  async (dispatch, getState) => {
    const { ok, fields } = await request('getChatMemberSettings', { chatId, chatType });
    const muted = fields.disableNotifications;
    if (!ok || typeof muted !== 'boolean') return;
    dispatch(chatMemberActions.setMuted({ chatKey: chatKey(chatId, chatType), muted }));
  };

export const loadChatMemberStatus =
  (chatId: number, chatType: ChatType): Load =>
  async (dispatch, getState) => {
    const reply = await request('getChatMemberStatus', { chatId, chatType });
    const status = reply.ok && asMemberStatus(reply.raw);
    if (!status) return;
    dispatch(chatMemberActions.setStatus({ chatKey: chatKey(chatId, chatType), status }));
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
