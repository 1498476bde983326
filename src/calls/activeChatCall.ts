import type { ActiveChatCall } from './types';

const isUserId = (value: unknown): value is number => Number.isInteger(value) && Number(value) > 0;

/** Reads the server's record of a running call, whose participants may hold anything. */
export const toActiveChatCall = ({
  callId,
  media,
  participants,
  createdAt,
}: Omit<ActiveChatCall, 'participants'> & { participants?: unknown }): ActiveChatCall => ({
  callId,
  media,
  participants: Array.isArray(participants) ? [...new Set(participants.filter(isUserId))] : [],
  createdAt,
});
