import { asFilledText, asId, asListOf, asOneOf, asRecord } from '@/lib/readers';
import { chatFields, type ChatRef } from '@/store/chatKey';

import type { ActiveChatCall, CallMedia } from './types';

/** Reads the server's record of a running call, whose participants may hold anything. */
export const toActiveChatCall = ({
  callId,
  media,
  participants,
  createdAt,
}: Omit<ActiveChatCall, 'participants'> & { participants?: unknown }): ActiveChatCall => ({
  callId,
  media,
  participants: [...new Set(asListOf(asId)(participants))],
  createdAt,
});

const asKnown = asRecord({
  ...chatFields,
  callId: asFilledText,
  media: asOneOf<CallMedia>('audio', 'video'),
});

/** The same record together with the chat, as the server sends it. */
export const asChatCall = (value: unknown): (ChatRef & { call: ActiveChatCall }) | undefined => {
  const known = asKnown(value);
  if (!known) return undefined;
  const { participants, createdAt } = value as Partial<Record<string, unknown>>;
  const { chatId, chatType, ...call } = known;
  return { chatId, chatType, call: toActiveChatCall({ ...call, participants, createdAt }) };
};
