/**
 * What somebody with rights can do to others in a call. Nothing changes here: the server tells everybody in
 * the call, this device included.
 */
import { change } from '@/store/change';

/** Shows a participant to everybody; null ends that. */
export const spotlightParticipant = (callId: string, userId: number | null) =>
  change('callSpotlight', { callId, userId });

export const muteParticipant = (callId: string, userId: number) =>
  change('callMuteParticipant', { callId, userId });

export const askParticipantToUnmute = (callId: string, userId: number) =>
  change('callAskUnmute', { callId, userId });

export const removeParticipant = (callId: string, userId: number) =>
  change('callRemoveParticipant', { callId, userId });

export const setCallModerator = (callId: string, userId: number, moderator: boolean) =>
  change('callSetModerator', { callId, userId, moderator });

/** Makes a video call of an audio call, which any participant may. */
export const setCallMediaVideo = (callId: string) =>
  change('callSetMedia', { callId, media: 'video' });
