import type { UnknownAction } from '@reduxjs/toolkit';

import { createListeners } from '@/lib/listeners';
import { asFilledText, asNumber } from '@/lib/readers';
import { request } from '@/lib/request';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { load } from '@/store/load';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk, RootState } from '@/store/types';

import { sayBye } from '../p2p/signals';
import { callsActions } from '../slice';
import type { CallMedia, OwnMedia } from '../types';
import { declineCall, forgetLeave, hangupCall } from './leaving';
import { errorOf, toGrant, toRights, toRoute } from './reply';
import { takeMediaFrom } from './stateSync';
import { dialClientCallId, forgetDial } from './unconfirmed';

export interface Placed {
  /** Null when the call has begun. */
  error: string | null;
}

/**
 * Whoever joins a video call without a camera still sees the others: the call is what it is, and only the own
 * camera is as the user wants it. The call may also be one that rings here.
 */
const joined = (
  { calls }: RootState,
  { callId, chatId, chatType }: ChatRef & { callId: string },
  media: CallMedia,
  startWith?: OwnMedia,
) => {
  const known = [calls.current, calls.activeByChat[chatKey(chatId, chatType)]];
  const isVideo = known.some((call) => call?.callId === callId && call.media === 'video');
  return {
    media: isVideo ? 'video' : media,
    startWith: startWith ?? { micOn: true, camOn: media === 'video' },
  } as const;
};

/** For the screen of the present call, which may be minimised: its chat was called once more. */
export const calledAgain = createListeners();

/** Places a call, or joins the one that the chat has already. Never fails. */
export const startCall =
  (
    chatId: number,
    wanted: CallMedia,
    chatType: 'user' | 'group' = 'user',
    startWith?: OwnMedia,
  ): AppThunk<Promise<Placed>> =>
  async (dispatch, getState) => {
    const { current: present } = getState().calls;
    if (present?.phase === 'active' || present?.phase === 'outgoing') {
      // Another phone would ring for nothing, and the same one anew.
      const isThis = present.chatId === chatId && present.chatType === chatType;
      if (isThis) calledAgain.tell();
      return { error: isThis ? null : 'ENDED' };
    }
    const stillSame = sessionMark(getState);
    const dialKey = `${chatType}:${chatId}:${wanted}`;
    const clientCallId = dialClientCallId(dialKey);
    const asked = request('callStart', { chatId, chatType, media: wanted, clientCallId });
    let meanwhile: readonly UnknownAction[] = [];
    void dispatch(
      load(asked, (_, since) => {
        meanwhile = since.filter(callsActions.accepted.match);
        return [];
      }),
    );
    const reply = await asked;
    const error = errorOf(reply);
    if (error === 'TRANSPORT') return { error };
    forgetDial(dialKey, clientCallId);

    const { fields } = reply;
    const callId = asFilledText(fields.callId);
    const seq = asNumber(fields.seq);
    if (error || !callId || seq === undefined) return { error: error ?? 'UNAVAILABLE' };
    if (!stillSame()) {
      void request('callHangup', { callId });
      return { error: 'ENDED' };
    }

    forgetLeave(callId);
    const { current: before } = getState().calls;
    if (before?.phase === 'incoming' && before.callId !== callId) {
      void dispatch(declineCall(before.callId));
    }
    const alreadyActive = fields.state === 'active';
    const call = { callId, chatId, chatType };
    dispatch(
      callsActions.outgoingStarted({
        ...call,
        ...(alreadyActive
          ? joined(getState(), call, wanted, startWith)
          : { media: wanted, startWith }),
        seq,
        alreadyActive,
        grant: toGrant(fields),
        rights: { callerId: null, moderatorIds: [], spotlightUserId: null, ...toRights(fields) },
        ...toRoute(fields),
      }),
    );
    for (const acceptance of meanwhile) dispatch(acceptance);

    const { current, recentEnded } = getState().calls;
    if (current?.callId === callId) {
      dispatch(takeMediaFrom(callId, fields));
      // Taken over from another device, to which the other side may still hold a direct link.
      if (alreadyActive && chatType === 'user' && current.mediaMode === 'sfu') sayBye(callId);
      return { error: null };
    }
    if (!recentEnded.includes(callId)) void dispatch(hangupCall(callId));
    return { error: 'ENDED' };
  };

/** From the screen before joining, with the choices made there. */
export const joinPreviewedCall = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const { joinPreview } = getState().calls;
  if (!joinPreview) return;
  const { chatId, chatType, micOn, camOn } = joinPreview;
  dispatch(callsActions.joinPreviewClosed());
  if (chatType !== 'user' && chatType !== 'group') return;
  await dispatch(startCall(chatId, camOn ? 'video' : 'audio', chatType, { micOn, camOn }));
};
