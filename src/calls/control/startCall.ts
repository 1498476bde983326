import { createListeners } from '@/lib/listeners';
import { request, type Outcome } from '@/lib/request';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { selectIsConnected } from '@/store/connectionSlice';
import { load } from '@/store/load';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk, RootState } from '@/store/types';

import { sayBye } from '../p2p/signals';
import { callsActions } from '../slice';
import type { CallMedia, OwnMedia } from '../types';
import { loadActiveCalls } from './chatCalls';
import { declineCall, forgetLeave, hangupCall } from './leaving';
import { toEntry, toGrant, toRights, toRoute } from './reply';
import { takeMediaFrom } from './stateSync';
import {
  answerUnderWay,
  callBeingPlaced,
  dialClientCallId,
  forgetDial,
  isSameChat,
  placeAlone,
} from './unconfirmed';

export interface Placed {
  /** Null when the call has begun. */
  error: string | null;
}

/** Short, since whoever is called meanwhile can't answer before it is over. */
const SECOND_TRY_MS = 5000;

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

type CallableChat = ChatRef & { chatType: 'user' | 'group' };

/**
 * Places a call, or joins the one that the chat has already; with `startWith`, what the user chose before joining,
 * it only joins. Never fails.
 */
export const startCall =
  (
    chatId: number,
    media: CallMedia,
    chatType: CallableChat['chatType'] = 'user',
    startWith?: OwnMedia,
  ): AppThunk<Promise<Placed>> =>
  async (dispatch, getState) => {
    const chat = { chatId, chatType };
    const { current } = getState().calls;
    const isIn = current?.phase === 'active' || current?.phase === 'outgoing';
    if (current && (isIn || answerUnderWay(current.callId))) {
      // Another phone would ring for nothing, and the same one anew.
      const isThis = isSameChat(current, chat);
      if (isThis) calledAgain.tell();
      return { error: isThis ? null : 'ENDED' };
    }
    const placing = callBeingPlaced<Placed>();
    if (placing) return isSameChat(placing.chat, chat) ? placing.placed : { error: 'ENDED' };
    const place = async () => dispatch(placeCall(chat, media, startWith));
    return (await placeAlone(chat, place)) ?? { error: 'ENDED' };
  };

const placeCall =
  (chat: CallableChat, wanted: CallMedia, startWith?: OwnMedia): AppThunk<Promise<Placed>> =>
  async (dispatch, getState) => {
    const stillSame = sessionMark(getState);
    const dialKey = `${chat.chatType}:${chat.chatId}:${wanted}`;
    const clientCallId = dialClientCallId(dialKey);

    const isWanted = () => !callBeingPlaced()?.isGivenUp;

    const begin = (reply: Outcome) => {
      const entry = toEntry(reply);
      if (entry.error !== null || (startWith && !entry.isRunning) || !isWanted()) return [];
      const { callId, seq, isRunning } = entry;
      const { current } = getState().calls;
      if (current?.phase === 'incoming' && current.callId !== callId) {
        void dispatch(declineCall(current.callId));
      }
      const call = { ...chat, callId };
      const { fields } = reply;
      return [
        callsActions.outgoingStarted({
          ...call,
          ...(isRunning ? joined(getState(), call, wanted, startWith) : { media: wanted }),
          seq,
          alreadyActive: isRunning,
          grant: toGrant(fields),
          rights: { callerId: null, moderatorIds: [], spotlightUserId: null, ...toRights(fields) },
          ...toRoute(fields),
        }),
      ];
    };
    const ask = (timeoutMs?: number) =>
      request('callStart', { ...chat, media: wanted, clientCallId }, { timeoutMs, isWanted });
    const endedBefore = getState().calls.recentEnded;
    // By the same name it is the same call, which may ring already. Refused meanwhile, it would ring anew.
    const mayRing = () => isWanted() && getState().calls.recentEnded === endedBefore;
    const asked = ask().then((first) => (first.unheard && mayRing() ? ask(SECOND_TRY_MS) : first));
    void dispatch(load(asked, begin));
    const reply = await asked;

    const entry = toEntry(reply);
    if (entry.error !== 'TRANSPORT') forgetDial(dialKey, clientCallId);
    if (entry.error !== null) return { error: entry.error };
    const { callId, isRunning } = entry;
    if (!stillSame()) {
      void request('callHangup', { callId });
      return { error: 'ENDED' };
    }

    forgetLeave(callId);
    const { current, recentEnded } = getState().calls;
    if (current?.callId === callId) {
      dispatch(takeMediaFrom(callId, reply.fields));
      // Taken over from another device, to which the other side may still hold a direct link.
      if (isRunning && chat.chatType === 'user' && current.mediaMode === 'sfu') sayBye(callId);
      return { error: null };
    }
    if (!recentEnded.includes(callId)) void dispatch(hangupCall(callId));
    return { error: 'ENDED' };
  };

/**
 * From the screen before joining, with the choices made there. Whoever joins wants to ring nobody, so nothing waits
 * for a connection: the call may be over by then.
 */
export const joinPreviewedCall = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const { joinPreview } = getState().calls;
  if (!joinPreview || !selectIsConnected(getState())) return;
  const { chatId, chatType, micOn, camOn } = joinPreview;
  dispatch(callsActions.joinPreviewClosed());
  if (chatType !== 'user' && chatType !== 'group') return;
  const isKnown = await dispatch(loadActiveCalls([{ chatId, chatType }]));
  if (!isKnown || !getState().calls.activeByChat[chatKey(chatId, chatType)]) return;
  await dispatch(startCall(chatId, camOn ? 'video' : 'audio', chatType, { micOn, camOn }));
};
