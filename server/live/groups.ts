/** Who comes into a group and who goes, and who hears of it. */
import type { Backend } from '../backend';
import { endCall } from './calls/calls';
import { sendOut } from './calls/moderation';
import { tellRights } from './rights';
import { callIn } from '../world/calls';
import type { Chat } from '../world/records';

/** They hear of it themselves even when they are out: only this takes the group off their list. */
const tellMembership = (backend: Backend, chat: Chat, userId: number) =>
  tellRights(backend, chat, userId, new Set([...chat.members, userId]));

export const addMember = (backend: Backend, chat: Chat, userId: number) => {
  if (chat.members.has(userId)) return;
  backend.world.join(chat, userId);
  tellMembership(backend, chat, userId);
};

/** An owner who leaves still owns the group, should they come back. */
export const removeMember = (backend: Backend, chat: Chat, userId: number) => {
  if (!chat.members.has(userId)) return;
  const call = callIn(backend.world, chat);
  if (call) sendOut(backend, call, userId);
  backend.world.leave(chat, userId);
  backend.world.groups.get(chat.id)?.admins.delete(userId);
  tellMembership(backend, chat, userId);
  if (!chat.members.size) deleteGroup(backend, chat);
};

export const deleteGroup = (backend: Backend, chat: Chat) => {
  const members = [...chat.members];
  const call = callIn(backend.world, chat);
  if (call) endCall(backend, call, 'completed');
  backend.world.removeChat(chat);
  backend.world.groups.delete(chat.id);
  for (const member of members) tellRights(backend, chat, member);
};
