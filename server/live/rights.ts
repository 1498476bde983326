import type { Backend } from '../backend';
import type { Chat } from '../world/records';
import { memberStatus } from '../world/rights';
import { refFor } from '../world/world';

/** What somebody may do in a chat has changed. */
export const tellRights = (
  { world, connections }: Backend,
  chat: Chat,
  userId: number,
  to: Iterable<number> = [userId],
) => {
  const ref = refFor(chat, userId);
  const data = { ...ref, userId, status: memberStatus(world, userId, ref) };
  for (const member of to) connections.push(member, { type: 'chatMemberStatus', data });
};
