/** Changes to a channel, and who hears of them. */
import type { Backend } from '../backend';
import type { Connection } from './connections';
import { tellRights } from './rights';
import type { Channel, Chat } from '../world/records';
import { timelineOf } from '../world/timeline';

export const tellChannel = ({ connections }: Backend, channel: Channel, chat: Chat) => {
  const { id, title, description, avatar, commentsAllowed } = channel;
  connections.tell(chat, {
    type: 'editChannelHappened',
    data: { channel: { id, title, description, avatar, commentsAllowed } },
  });
};

export const tellSticky = ({ connections }: Backend, channel: Channel, chat: Chat) => {
  const { id, stickyPostId } = channel;
  connections.tell(chat, { type: 'channelSticky', data: { channelId: id, stickyPostId } });
};

/** All of the staff see who else is on it; those who have just left it hear of that, too. */
export const tellStaff = (
  backend: Backend,
  { roles }: Channel,
  chat: Chat,
  ...changed: number[]
) => {
  for (const userId of changed) {
    tellRights(backend, chat, userId, new Set([...roles.keys(), userId]));
  }
};

export const deleteChannel = (backend: Backend, channel: Channel, chat: Chat) => {
  const { world, connections } = backend;
  const readers = connections.audienceOf(chat).map(({ person }) => person.id);
  world.channels.delete(channel.id);
  world.removeChat(chat);
  for (const bot of world.bots.values()) bot.channels.delete(channel.id);
  for (const userId of new Set([...readers, ...channel.roles.keys()]))
    tellRights(backend, chat, userId);
};

/** The device that asked loads its list anew; the others get the channel by itself. All hear that they belong to it. */
export const subscribe = (backend: Backend, chat: Chat, userId: number, device?: Connection) => {
  const { world, connections } = backend;
  if (chat.members.has(userId)) return;
  world.join(chat, userId);
  const data = timelineOf(world, userId, [chat]);
  connections.push(userId, { type: 'groupsAndContacts', data }, device);
  tellRights(backend, chat, userId);
};

export const unsubscribe = (backend: Backend, chat: Chat, userId: number) => {
  backend.world.leave(chat, userId);
  tellRights(backend, chat, userId);
};
