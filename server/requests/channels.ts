import type { ChannelRole } from '@/channels/types';

import {
  exactly,
  flag,
  id,
  listOf,
  nullable,
  oneOf,
  optional,
  record,
  text,
  textUpTo,
} from '../check';
import { channelRequest } from './channelRequest';
import { refusal, sessionRequest } from './request';
import {
  deleteChannel,
  subscribe,
  tellChannel,
  tellStaff,
  tellSticky,
  unsubscribe,
} from '../live/channels';
import { deleteMessage } from '../live/deletion';
import { handleFault, normalizedHandle } from '../world/handles';
import type { Channel } from '../world/records';
import { managesChannel, mayRead } from '../world/rights';
import { channelsNamed } from '../world/search';
import { channelRecord } from '../world/views';

const LONGEST_TITLE = 128;
const LONGEST_DESCRIPTION = 255;
const MOST_HITS = 20;

const RANKS: ChannelRole[] = ['owner', 'admin', 'staff'];

/** Admins appoint and dismiss moderators, the owner also admins; everybody else may step down. */
const mayAppoint = (channel: Channel, actor: number, userId: number, role: ChannelRole | null) => {
  const held = channel.roles.get(userId);
  if (held === 'owner') return false;
  if (channel.roles.get(actor) === 'owner' || (actor === userId && !role)) return true;
  return managesChannel(channel, actor) && held !== 'admin' && role !== 'admin';
};

export const channelRequests = {
  getMyChannels: sessionRequest({}, (_, { backend: { world }, person }) => ({
    channels: [...world.channels.values()]
      .filter(({ roles }) => roles.has(person.id))
      .map((channel) => channelRecord(channel, person.id)),
  })),

  searchNativeChannels: sessionRequest({ query: text }, ({ query }, { backend: { world } }) => ({
    channels: channelsNamed(world, query)
      .slice(0, MOST_HITS)
      .map(({ id, title, avatar }) => ({ id, title, avatar })),
  })),

  getChannelInfo: channelRequest('reader', {}, (_, { person, channel, chat }) => ({
    status: true,
    channel: {
      ...channelRecord(channel, person.id),
      isSubscribed: chat.members.has(person.id),
      subscriberCount: chat.members.size,
    },
  })),

  subscribeChannel: channelRequest('reader', {}, (_, { backend, connection, person, chat }) =>
    subscribe(backend, chat, person.id, connection),
  ),

  unsubscribeChannel: channelRequest('reader', {}, (_, { backend, person, chat }) =>
    unsubscribe(backend, chat, person.id),
  ),

  getChannelRoles: channelRequest('staff', {}, (_, { channel: { roles } }) => ({
    status: true,
    roles: RANKS.flatMap((rank) =>
      [...roles].filter(([, role]) => role === rank).map(([userId, role]) => ({ userId, role })),
    ),
  })),

  setChannelRole: channelRequest(
    'staff',
    { userId: id, role: nullable(oneOf<ChannelRole>('admin', 'staff')) },
    ({ userId, role }, { backend, person, channel, chat }) => {
      if (!backend.world.hasAccount(userId)) return refusal('NOT_FOUND');
      if (!mayAppoint(channel, person.id, userId, role)) return refusal('FORBIDDEN');
      if (role) {
        channel.roles.set(userId, role);
        subscribe(backend, chat, userId);
      } else {
        channel.roles.delete(userId);
        // Who steps down leaves the channel, too; others go on reading it.
        if (userId === person.id) unsubscribe(backend, chat, userId);
      }
      tellStaff(backend, channel, chat, userId);
    },
  ),

  transferChannelOwnership: channelRequest(
    'owner',
    { userId: id },
    ({ userId }, { backend, person, channel, chat }) => {
      const { roles } = channel;
      if (userId === person.id || !roles.has(userId)) return refusal('FORBIDDEN');
      roles.set(person.id, 'admin').set(userId, 'owner');
      tellStaff(backend, channel, chat, person.id, userId);
    },
  ),

  createChannel: sessionRequest(
    {
      title: textUpTo(LONGEST_TITLE),
      description: optional(textUpTo(LONGEST_DESCRIPTION)),
    },
    ({ title, description = '' }, { backend, connection, person }) => {
      const { world } = backend;
      const channel: Channel = {
        id: world.newId(),
        title,
        description,
        avatar: '',
        commentsAllowed: true,
        stickyPostId: null,
        roles: new Map([[person.id, 'owner']]),
      };
      world.channels.set(channel.id, channel);
      const ref = { chatId: channel.id, chatType: 'channel' } as const;
      subscribe(backend, world.addChat(person.id, ref, []), person.id, connection);
      return { status: true, channel: channelRecord(channel, person.id) };
    },
  ),

  deleteChannel: channelRequest('owner', {}, (_, { backend, channel, chat }) =>
    deleteChannel(backend, channel, chat),
  ),

  editChannel: channelRequest(
    'manager',
    {
      title: optional(textUpTo(LONGEST_TITLE)),
      description: optional(textUpTo(LONGEST_DESCRIPTION, 0)),
      commentsAllowed: optional(flag),
      avatar: optional(text),
    },
    ({ title, description, commentsAllowed, avatar }, { backend, channel, chat }) => {
      channel.title = title ?? channel.title;
      channel.description = description ?? channel.description;
      channel.commentsAllowed = commentsAllowed ?? channel.commentsAllowed;
      channel.avatar = avatar ?? channel.avatar;
      tellChannel(backend, channel, chat);
    },
  ),

  setChannelHandle: channelRequest(
    'manager',
    { handle: text },
    ({ handle }, { backend: { world }, connection, channel }) => {
      const fault = handleFault(world, handle, 'channel', channel.id);
      const stored = normalizedHandle(handle);
      // Taken since this device was told that it is free.
      const isConflict = fault === 'TAKEN' && connection.offeredHandle === stored;
      if (fault) return refusal(isConflict ? 'CONFLICT' : fault);
      channel.handle = stored;
      return { status: true, handle: stored };
    },
  ),

  setChannelSticky: channelRequest(
    'manager',
    { postId: nullable(id) },
    ({ postId }, { backend, channel, chat }) => {
      if (postId && backend.world.messages.get(postId)?.chat !== chat) return refusal('NOT_FOUND');
      channel.stickyPostId = postId;
      tellSticky(backend, channel, chat);
    },
  ),

  deleteChannelPost: sessionRequest({ postId: id }, ({ postId }, { backend, person }) => {
    const post = backend.world.messages.get(postId);
    if (!post?.toChannel) return refusal('NOT_FOUND');
    // Nobody manages the wall of somebody else's stories.
    const channel = backend.world.channels.get(post.toChannel);
    if (post.from !== person.id && !managesChannel(channel, person.id)) return refusal('FORBIDDEN');
    deleteMessage(backend, post);
    return { status: true };
  }),

  getChatMessageCountMulti: sessionRequest(
    {
      list: listOf(record({ chatId: id, chatType: exactly('external-resource') }), 1),
      withoutDeleted: exactly(true),
    },
    ({ list }, { backend: { world }, person }) =>
      list.map((ref) => world.findChat(person.id, ref)?.messages.length ?? 0),
  ),

  addExternalResourceById: sessionRequest(
    { id, join: exactly(true) },
    ({ id: chatId }, { backend: { world }, person }) => {
      const thread = world.openChat(person.id, { chatId, chatType: 'external-resource' });
      if (!thread || !mayRead(world, person.id, { chat: thread })) return refusal('NOT_FOUND');
      world.join(thread, person.id);
      return { status: true };
    },
  ),
};
