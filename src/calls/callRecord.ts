/** What can happen to the record of one call, whichever reply or event tells of it. */
import type { RootState } from '@/store/types';

import type { CallMediaMode, CallRecord, OwnMedia } from './types';

type Essentials = 'callId' | 'phase' | 'media' | 'chatType' | 'chatId' | 'seq';

export interface CallRights {
  callerId?: number | null;
  moderatorIds?: number[];
  spotlightUserId?: number | null;
}

export interface CallRoute {
  mediaMode?: CallMediaMode;
  iceServers?: unknown[] | null;
}

export const newCall = (
  fields: Pick<CallRecord, Essentials> & Partial<CallRecord>,
): CallRecord => ({
  letInSeq: 0,
  peer: null,
  grant: null,
  endReason: null,
  ringExpiresAt: null,
  peerRinging: false,
  systemRing: false,
  callerId: null,
  moderatorIds: [],
  spotlightUserId: null,
  notice: null,
  mediaMode: 'sfu',
  iceServers: null,
  p2pFellBack: false,
  p2pFallbackReason: null,
  ownMedia: { micOn: true, camOn: fields.media === 'video' },
  cameraWaits: false,
  ...fields,
});

/** Facts come late, twice and out of order. Tells whether this one is newer than all before it. */
export const raiseSeq = (call: CallRecord, seq: number) => {
  const isNewer = seq > call.seq;
  if (isNewer) call.seq = seq;
  return isNewer;
};

/**
 * An answer tells how the call stood at its number: what is newer has come since the question, and follows once
 * more. False for one from before this device was let in: what changed in between was told to those in the call alone.
 */
export const takeAnswer = (call: CallRecord, seq: number, letsIn = true) => {
  if (seq < call.letInSeq) return false;
  call.seq = seq;
  if (letsIn) call.letInSeq = seq;
  return true;
};

export const answer = (call: CallRecord) => {
  call.phase = 'active';
  call.ringExpiresAt = null;
};

export const finish = (call: CallRecord, reason: string) => {
  call.phase = 'ended';
  call.endReason = reason;
  call.grant = null;
  call.ringExpiresAt = null;
};

/** Once a call is peer-to-peer, only its fall-back moves it to the media server. */
export const takeRoute = (call: CallRecord, { mediaMode, iceServers }: CallRoute) => {
  if (!mediaMode || call.mediaMode === 'p2p') return;
  call.mediaMode = mediaMode;
  call.iceServers = iceServers ?? null;
};

export const takeRights = (
  call: CallRecord,
  { callerId, moderatorIds, spotlightUserId }: CallRights,
) => {
  call.callerId = callerId ?? call.callerId;
  call.moderatorIds = moderatorIds ?? call.moderatorIds;
  if (spotlightUserId !== undefined) call.spotlightUserId = spotlightUserId;
};

/** What the others may hear and see by now. */
export const sendableMedia = ({ ownMedia, cameraWaits }: CallRecord): OwnMedia =>
  cameraWaits ? { ...ownMedia, camOn: false } : ownMedia;

/** Sound and pictures go from device to device, and not over the media server. */
export const isDirect = ({ mediaMode, p2pFellBack }: CallRecord) =>
  mediaMode === 'p2p' && !p2pFellBack;

/** The current call, if it is this one and not over. */
export const ongoingCall = ({ calls: { current } }: RootState, callId: string) =>
  current?.callId === callId && current.phase !== 'ended' ? current : null;
