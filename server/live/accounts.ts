/** The end of sessions, and of whole accounts. */
import type { Backend } from '../backend';
import { leaveCall } from './calls/calls';
import { deleteChannel } from './channels';
import { removeMember } from './groups';
import { tellProfile } from './profile';
import { tellRights } from './rights';
import { newPerson } from '../session/accounts';
import { botsOf } from '../world/bots';
import type { SignedInDevice } from '../world/devices';
import type { Channel, Chat, Group, Person } from '../world/records';
import { refFor } from '../world/world';

/** A device that isn't connected hears of it when it comes back. */
export const endSession = (backend: Backend, device: SignedInDevice) => {
  const { world, connections, accountChanged } = backend;
  const { uuid, userId } = device;
  world.devices.end(device);
  const pushes = world.pushDevices.get(uuid);
  if (pushes) pushes.receiver = undefined;
  for (const connection of connections.of(userId).filter((each) => each.uuid === uuid)) {
    connection.push({ type: 'sessionRevoked', data: { uuid } });
    connection.close();
  }
  accountChanged();
};

/** What others have of the person stays with them, under no name; all else goes. */
export const deleteAccount = (backend: Backend, person: Person) => {
  const { world } = backend;
  for (const call of world.calls.values()) leaveCall(backend, call, person.id);
  clearProfile(person);
  tellProfile(backend, person);

  for (const bot of botsOf(world, person.id)) world.bots.delete(bot.id);
  for (const { id } of world.scheduled.of(person.id)) world.scheduled.remove(id);
  for (const { code, owner, usedBy } of world.invitations.values()) {
    if (owner === person.id && !usedBy) world.invitations.delete(code);
  }
  for (const group of world.groups.values()) {
    if (group.owner === person.id) handOverGroup(backend, group);
  }
  for (const channel of [...world.channels.values()]) leaveRoles(backend, channel, person.id);
  for (const chat of [...world.chatsOf(person.id)]) leaveChat(backend, chat, person.id);
  backend.accountChanged();
};

const clearProfile = (person: Person) => {
  const { id, online, joined, lastSeen } = person;
  const nobody = newPerson({ id, name: 'Удалённый аккаунт', online, joined, lastSeen });
  const gone = { phone: undefined, handle: undefined, avatar: undefined, avatarLarge: undefined };
  Object.assign(person, nobody, gone, { deleted: true });
};

const leaveChat = (backend: Backend, chat: Chat, userId: number) => {
  const { chatId, chatType } = refFor(chat, userId);
  if (chatType === 'user' && chatId !== userId) tellRights(backend, chat, chatId);
  else if (chatType === 'group') removeMember(backend, chat, userId);
  else if (chatType === 'user' || chatType === 'bot') backend.world.removeChat(chat);
  else backend.world.leave(chat, userId);
};

/** To an admin, or else to whoever has been there the longest. */
const handOverGroup = (backend: Backend, group: Group) => {
  const { id, owner, admins } = group;
  const chat = backend.world.findChat(owner, { chatId: id, chatType: 'group' });
  const members = [...(chat?.members ?? [])].filter((member) => member !== owner);
  const heir = members.find((member) => admins.has(member)) ?? members[0];
  if (!chat || !heir) return;
  group.owner = heir;
  admins.delete(heir);
  tellRights(backend, chat, heir);
};

/** A channel that nobody runs any more goes, too. */
const leaveRoles = (backend: Backend, channel: Channel, userId: number) => {
  const { id, roles } = channel;
  const role = roles.get(userId);
  const chat = backend.world.findChat(userId, { chatId: id, chatType: 'channel' });
  if (!role || !chat) return;
  roles.delete(userId);
  if (role !== 'owner') return;
  const others = [...roles.keys()];
  const heir = others.find((other) => roles.get(other) === 'admin') ?? others[0];
  if (!heir) return deleteChannel(backend, channel, chat);
  roles.set(heir, 'owner');
  tellRights(backend, chat, heir);
};
