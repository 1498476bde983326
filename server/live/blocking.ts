import type { Backend } from '../backend';
import { tellRights } from './rights';

/** Nobody blocks themselves, or somebody unknown. */
export const setBlocked = (backend: Backend, blocker: number, userId: number, blocked: boolean) => {
  const { world, connections } = backend;
  const chat = blocker !== userId && world.openChat(blocker, { chatId: userId, chatType: 'user' });
  if (!chat) return false;
  if (blocked) chat.blockedBy.add(blocker);
  else chat.blockedBy.delete(blocker);
  const type = blocked ? 'blockUserHappened' : 'unBlockUserHappened';
  connections.push(blocker, { type, data: { userId } });
  tellRights(backend, chat, userId);
  return true;
};
