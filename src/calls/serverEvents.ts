/*
 * Turns the server's call events into actions of the calls slice. Each entry pairs readers for the
 * event's body with a handler that receives the fields read and the store. Many handlers just
 * dispatch; others first need the device's uuid, look up unknown users or stop the peer-to-peer
 * session of the call. Two handlers wait for the uuid, so other events can be handled before they
 * dispatch.
 */
import { getDeviceUuid } from '@/lib/device';
import {
  asAnyRecord,
  asFilledText,
  asFlag,
  asId,
  asNumber,
  asOneOf,
  asRecord,
  asText,
  orNull,
} from '@/lib/readers';
import { warnBg } from '@/lib/warnBg';
import { loadUnknownUsers } from '@/people/requests';
import { type EventHandlers, on, onBody } from '@/store/onEvent';
import type { AppStore } from '@/store/types';

import { asChatCall } from './control/chatCalls';
import { ingestIncomingRing } from './control/rings';
import { ingestP2pSignal, stopP2pSession } from './p2p/signals';
import { callsActions } from './slice';
import type { CallNotice } from './types';

/**
 * Used without a number by callP2pSignal, whose signals go to the peer-to-peer code and not to the
 * slice.
 */
const call = { callId: asFilledText };
/** Facts of a call are numbered; the slice drops those that come too late. */
const fact = { ...call, seq: asNumber };
const byUser = { by: asRecord({ userId: asId }) };
const asMedia = asOneOf('audio', 'video');

/**
 * The number goes in twice: for the action, as with other facts, and within the notice itself.
 */
const notice = (
  kind: CallNotice['kind'],
  { callId, seq, by }: { callId: string; seq: number; by: { userId: number } },
) => callsActions.noticeRaised({ callId, seq, notice: { kind, byUserId: by.userId, seq } });

/**
 * Compares users, not devices, so it holds on every device where this user is signed in.
 */
const isOwn = (userId: number, { getState }: AppStore) => userId === getState().auth.userId;

/** Null when it can't be read. */
const deviceUuidFor = (event: string) =>
  getDeviceUuid().catch((error) => {
    warnBg(`${event} deviceUuid read failed`, error);
    // The callers treat null differently: callAccepted still dispatches, callP2pSignal drops the
    // signal.
    return null;
  });

export const callEvents: EventHandlers = {
  callIncoming: on(
    {
      ...fact,
      chatId: asId,
      chatType: asOneOf('user', 'group'),
      media: asMedia,
      from: asRecord({ userId: asId, name: orNull(asText), avatar: orNull(asText) }),
      createdAt: asNumber,
      expiresAt: asNumber,
    },
    (ring, { dispatch }) => void dispatch(ingestIncomingRing(ring)),
  ),
  callRinging: on(fact, (ringing, { dispatch }) => dispatch(callsActions.peerRinging(ringing))),
  callAccepted: on(
    { ...fact, by: asRecord({ userId: asId, deviceUuid: asText }) },
    async (acceptance, { dispatch, getState }) => {
      // Read before the wait, so the acceptance is judged by the user who was signed in when it
      // arrived.
      const ownUserId = getState().auth.userId;
      const ownDeviceUuid = await deviceUuidFor('callAccepted');
      dispatch(callsActions.accepted({ ...acceptance, ownUserId, ownDeviceUuid }));
    },
  ),
  // Without a reason the call is over all the same.
  callEnded: on({ ...fact, reason: orNull(asText) }, ({ callId, seq, reason }, { dispatch }) => {
    // The slice may drop this as too late, but the two steps after it go by the callId alone and
    // run in any case.
    dispatch(callsActions.ended({ callId, seq, reason: reason ?? 'completed' }));
    stopP2pSession(callId);
    dispatch(callsActions.chatCallEnded({ callId }));
  }),
  callP2pSignal: on(
    { ...call, toDeviceUuid: asText, payload: asAnyRecord },
    async (envelope, { dispatch }) => {
      const deviceUuid = await deviceUuidFor('callP2pSignal');
      // Without a uuid there is nothing to compare with toDeviceUuid.
      if (deviceUuid) dispatch(ingestP2pSignal(envelope, deviceUuid));
    },
  ),
  callActive: onBody(asChatCall, (started, { dispatch }) => {
    // The call is shown without waiting for its people: selectActiveCallBar gives null for names
    // that aren't loaded yet.
    dispatch(callsActions.chatCallStarted(started));
    void dispatch(loadUnknownUsers(started.call.participants));
  }),
  callSpotlight: on({ ...fact, userId: orNull(asId) }, (spotlight, { dispatch }) =>
    dispatch(callsActions.spotlightChanged(spotlight)),
  ),
  callMediaChanged: on({ ...fact, media: asMedia }, (change, { dispatch }) =>
    dispatch(callsActions.mediaChanged(change)),
  ),
  callModeratorChanged: on({ ...fact, userId: asId, moderator: asFlag }, (change, { dispatch }) =>
    dispatch(callsActions.moderatorChanged(change)),
  ),
  callParticipantRemoved: on({ ...fact, ...byUser, userId: asId }, (removal, store) => {
    const { callId, seq, userId } = removal;
    store.dispatch(callsActions.participantRemoved({ callId, seq, userId }));
    // The removal of others ends here; what follows takes this user out of the call.
    if (!isOwn(userId, store)) return;
    store.dispatch(notice('removed', removal));
    store.dispatch(callsActions.sentOut({ callId, seq }));
    // Reads the state anew after sentOut. If the call is still the current one, for instance
    // because the slice found the number too late, its session goes on.
    if (store.getState().calls.current?.callId !== callId) stopP2pSession(callId);
  }),
  callParticipantMuted: on({ ...fact, ...byUser, userId: asId }, (muting, store) => {
    // Raises just the notice. The switch is turned off by the publisher's muted, once the room
    // reports the silenced track.
    if (isOwn(muting.userId, store)) store.dispatch(notice('muted', muting));
  }),
  callUnmuteRequested: on({ ...fact, ...byUser }, (plea, { dispatch }) =>
    dispatch(notice('unmuteRequested', plea)),
  ),
};
