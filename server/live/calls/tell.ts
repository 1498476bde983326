import type { Backend } from '../../backend';
import { callRecord, canBeJoined, type Call } from '../../world/calls';
import { refFor } from '../../world/world';
import type { Connection } from '../connections';

/** Each fact has a greater number than the one before. */
export const tellFact = (
  { connections }: Backend,
  call: Call,
  type: string,
  to: Iterable<number>,
  facts: object = {},
  except?: Connection,
) => {
  const data = { callId: call.id, seq: ++call.seq, ...facts };
  for (const userId of to) connections.push(userId, { type, data }, except);
};

export const tellParticipants = (backend: Backend, call: Call, type: string, facts: object) =>
  tellFact(backend, call, type, [...call.participants.keys()], facts);

/** Marks the call in the chat, with whoever takes part now. */
export const tellRunning = ({ connections }: Backend, call: Call) => {
  if (!canBeJoined(call)) return;
  for (const member of call.chat.members) {
    const data = { ...refFor(call.chat, member), ...callRecord(call) };
    connections.push(member, { type: 'callActive', data });
  }
};
