/*
 * Loads and changes what the server knows of the user's standing in a chat: mutes, pins,
 * membership and blocks. Replies go through `load`, whose callback turns each one into the actions
 * to apply, and an empty list leaves the store alone. That callback also gets the actions
 * dispatched while the request was under way, by which a late answer is weighed against newer
 * facts. Changes to marks are shown only once the server has agreed.
 */
import type { UnknownAction } from '@reduxjs/toolkit';

import { request } from '@/lib/request';
import { chatKey, type ChatKey, type ChatRef, type ChatType } from '@/store/chatKey';
import { load } from '@/store/load';
import { needed } from '@/store/needed';
import type { AppThunk } from '@/store/types';

import { asMemberStatus, chatKeysFromList } from './readers';
import { chatMemberActions } from './slice';
import { takeOff } from '../hasGone';

type Change = AppThunk<Promise<void>>;

/** Asks which chats of the list are marked. Only a list answers that. */
const loadMarks =
  (type: 'getMutedChats' | 'getPinnedChats', replace: (keys: ChatKey[]) => UnknownAction) =>
  (): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    // External resources are left out of the question.
    const chats = getState()
      .chats.items.toArray()
      .flatMap(({ id: chatId, type: chatType }) =>
        chatType === 'external-resource' ? [] : [{ chatId, chatType }],
      );
    // With no chats to ask about there is nothing to load, which counts as success.
    if (!chats.length) return true;
    const reply = await dispatch(
      load(request(type, { chats }), ({ ok, raw }) => {
        // A refusal gives false and a reply that isn't a list gives undefined, so both keep the
        // old marks. An empty list is truthy and clears them all.
        const keys = ok && chatKeysFromList(raw);
        return keys ? [replace(keys)] : [];
      }),
    );
    return !!reply?.ok;
  };

export const loadMutedChats = needed(loadMarks('getMutedChats', chatMemberActions.setMutedKeys));

export const loadPinnedChats = needed(loadMarks('getPinnedChats', chatMemberActions.setPinnedKeys));

/**
 * `applied` serves twice: as the action dispatched on success, and as the pattern for spotting a
 * competing change.
 */
const updateSettings =
  (
    { chatId, chatType }: ChatRef,
    settings: { disableNotifications: boolean } | { pinned: boolean },
    applied: ReturnType<typeof chatMemberActions.setMuted | typeof chatMemberActions.setPinned>,
    reload: () => AppThunk<unknown>,
  ): Change =>
  async (dispatch) => {
    // Compares the kind of mark and the chat but not the value: muting and unmuting the same chat
    // compete, muting and pinning it don't.
    const isSame = ({ type, payload }: UnknownAction) =>
      type === applied.type &&
      (payload as { chatKey: ChatKey }).chatKey === applied.payload.chatKey;
    // Stays empty when the request fails, so a refused change causes no reload.
    let meanwhile: readonly UnknownAction[] = [];
    const answer = request('updateChatMemberSettings', { chatId, chatType, settings });
    await dispatch(
      load(answer, ({ ok }, since) => {
        if (!ok) return [];
        meanwhile = since;
        return [applied];
      }),
    );
    // Another device has changed it too, and only the server knows who was last.
    if (meanwhile.some(isSame)) await dispatch(reload());
  };

/**
 * The server keeps the mute as `disableNotifications`, which has the same sense as `muted`: no
 * negation is needed.
 */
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

export const loadChatMuted = needed((chatId: number, chatType: ChatType) => async (dispatch) => {
  const reply = await dispatch(
    load(request('getChatMemberSettings', { chatId, chatType }), ({ ok, fields }) => {
      // Anything but a boolean says nothing about the mute, and must not be taken for false.
      const muted = fields.disableNotifications;
      if (!ok || typeof muted !== 'boolean') return [];
      return [chatMemberActions.setMuted({ chatKey: chatKey(chatId, chatType), muted })];
    }),
  );
  return !!reply?.decided;
});

export const loadChatMemberStatus = needed(
  (chatId: number, chatType: ChatType) => async (dispatch) => {
    const key = chatKey(chatId, chatType);
    // Matches news that the user is in this very chat. If it came during the request, the answer
    // may describe the time before.
    const isJoining = (fact: UnknownAction) =>
      chatMemberActions.setStatus.match(fact) &&
      fact.payload.chatKey === key &&
      fact.payload.status.isMember;
    const reply = await dispatch(
      load(request('getChatMemberStatus', { chatId, chatType }), ({ ok, raw }, since) => {
        const status = ok && asMemberStatus(raw);
        // A refused or unreadable answer keeps the earlier status.
        if (!status) return [];
        // Left on another device while this one was away.
        const isLeft = chatType === 'group' && status.isMember === false && !since.some(isJoining);
        // The status is stored even when someone has joined meanwhile; only taking the group off
        // the list is held back. A missing `isMember` isn't false, so it removes nothing either.
        return [
          chatMemberActions.setStatus({ chatKey: key, status }),
          ...(isLeft ? takeOff(key) : []),
        ];
      }),
    );
    return !!reply?.decided;
  },
);

/** The server answers with an event, on which the chat's status is loaded anew. */
export const blockUser =
  (userId: number): Change =>
  async () => {
    await request('blockUser', { userId });
  };

export const unblockUser =
  (userId: number): Change =>
  async () => {
    await request('unBlockUser', { userId });
  };
