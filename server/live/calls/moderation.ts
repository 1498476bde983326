/** What participants do to the call and to one another. */
import { leaveCall } from './calls';
import { muteInRoom } from './media';
import { tellFact, tellParticipants, tellRunning } from './tell';
import type { Backend } from '../../backend';
import type { Call } from '../../world/calls';

export const showToAll = (backend: Backend, call: Call, userId: number | null) => {
  call.spotlight = userId;
  tellParticipants(backend, call, 'callSpotlight', { userId });
};

export const setModerator = (backend: Backend, call: Call, userId: number, moderator: boolean) => {
  call.moderators.delete(userId);
  if (moderator) call.moderators.add(userId);
  tellParticipants(backend, call, 'callModeratorChanged', { userId, moderator });
};

/** The client hears of it, but it is the media server that turns the microphone off. */
export const muteParticipant = (backend: Backend, call: Call, userId: number, by: number) => {
  muteInRoom(backend, call, userId);
  tellParticipants(backend, call, 'callParticipantMuted', { userId, by: { userId: by } });
};

export const askToUnmute = (backend: Backend, call: Call, userId: number, by: number) =>
  tellFact(backend, call, 'callUnmuteRequested', [userId], { by: { userId: by } });

/** They can't come back into this call. */
export const removeParticipant = (backend: Backend, call: Call, userId: number, by: number) => {
  call.removed.add(userId);
  sendOut(backend, call, userId, by);
};

export const sendOut = (backend: Backend, call: Call, userId: number, by = userId) => {
  if (!call.participants.has(userId)) return;
  tellParticipants(backend, call, 'callParticipantRemoved', { userId, by: { userId: by } });
  call.moderators.delete(userId);
  leaveCall(backend, call, userId);
};

export const turnIntoVideo = (backend: Backend, call: Call) => {
  if (call.media === 'video') return;
  call.media = 'video';
  tellParticipants(backend, call, 'callMediaChanged', { media: 'video' });
  tellRunning(backend, call);
};
