/**
 * What somebody with rights can do to others in a call. Nothing changes here: the server tells everybody in
 * the call, this device included.
 */
import { request, type SessionRequests } from '@/lib/request';
import type { AppThunk } from '@/store/types';

import { errorOf } from './reply';

export type ModerationResult = { ok: true } | { ok: false; reason: string };

type Moderation =
  | 'callSpotlight'
  | 'callMuteParticipant'
  | 'callAskUnmute'
  | 'callRemoveParticipant'
  | 'callSetModerator'
  | 'callSetMedia';

const moderation =
  <T extends Moderation>(
    type: T,
    fields: SessionRequests[T],
  ): AppThunk<Promise<ModerationResult>> =>
  async () => {
    const reason = errorOf(await request(type, fields as never));
    if (reason === null) return { ok: true };
    return { ok: false, reason: reason === 'TRANSPORT' ? 'UNAVAILABLE' : reason };
  };

/** Shows a participant to everybody; null ends that. */
export const spotlightParticipant = (callId: string, userId: number | null) =>
  moderation('callSpotlight', { callId, userId });

export const muteParticipant = (callId: string, userId: number) =>
  moderation('callMuteParticipant', { callId, userId });

export const askParticipantToUnmute = (callId: string, userId: number) =>
  moderation('callAskUnmute', { callId, userId });

export const removeParticipant = (callId: string, userId: number) =>
  moderation('callRemoveParticipant', { callId, userId });

export const setCallModerator = (callId: string, userId: number, moderator: boolean) =>
  moderation('callSetModerator', { callId, userId, moderator });

/** Makes a video call of an audio call, which any participant may. */
export const setCallMediaVideo = (callId: string) =>
  moderation('callSetMedia', { callId, media: 'video' });
