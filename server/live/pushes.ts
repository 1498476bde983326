import { randomUUID } from 'node:crypto';
import type { ServerResponse } from 'node:http';

import { decodeEntities } from '@/messages/decodeEntities';
import { notifyMessageText } from '@/messages/previewFacts';
import type { PushMessage } from '@/platform/push/pushMessaging.types';

import type { Backend } from '../backend';
import type { Habits } from '../habits/habits';
import type { Chat, StoredMessage } from '../world/records';
import { isStory, mayWatch } from '../world/stories';
import { userRecord } from '../world/views';
import { clientKey, refFor, type World } from '../world/world';

/** Stands in for the phones' push service: a page listens under the token that it goes by. */
export class Pushes {
  private readonly pages = new Map<string, ServerResponse>();

  constructor(private readonly habits: Habits) {}

  listen(token: string, response: ServerResponse) {
    response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' });
    response.flushHeaders();
    this.pages.set(token, response);
    response.on('close', () => this.pages.delete(token));
  }

  send(token: string, push: PushMessage) {
    for (const told of this.habits.pushes(push)) {
      this.pages.get(token)?.write(`data: ${JSON.stringify(told)}\n\n`);
    }
  }
}

/** Every device that takes pushes, by its installation. */
const devicesOf = ({ world }: Backend) =>
  [...world.pushDevices].flatMap(([uuid, { deviceToken, receiver }]) => {
    const person = world.people.get(receiver ?? 0);
    return deviceToken && person ? [{ uuid, deviceToken, person }] : [];
  });

/** Tells the devices that want it and aren't connected, the only ones that don't know yet. */
export const pushMessage = (backend: Backend, message: StoredMessage) => {
  const { world, connections, pushes } = backend;
  const { chat, from, id } = message;
  for (const { uuid, deviceToken, person } of devicesOf(backend)) {
    if (person.id === from || !chat.members.has(person.id)) continue;
    if (person.muted.has(clientKey(chat, person.id))) continue;
    if (connections.of(person.id).some((connection) => connection.uuid === uuid)) continue;
    const { chatId, chatType } = refFor(chat, person.id);
    pushes.send(deviceToken, {
      notification: {
        title: titleOf(world, chat, person.id),
        body: decodeEntities(notifyMessageText(message)),
      },
      data: { id: String(chatId), type: chatType, messageId: String(id) },
    });
  }
};

/** Tells those who follow the author, connected or not: nothing else does. */
export const pushStory = (backend: Backend, story: StoredMessage) => {
  const { world, pushes } = backend;
  const { chat, from, id } = story;
  const author = world.people.get(from);
  const followers = world.walls.get(from)?.followers;
  if (!author) return;
  for (const { deviceToken, person } of devicesOf(backend)) {
    if (!followers?.has(person.id) || !mayWatch(world, person.id, story)) continue;
    pushes.send(deviceToken, {
      notification: { title: userRecord(author).name, body: 'Новая история' },
      data: {
        id: String(chat.id),
        type: chat.type,
        storyPostId: String(id),
        storyAuthorId: String(from),
      },
    });
  }
};

const titleOf = (world: World, chat: Chat, viewer: number): string => {
  const { chatId, chatType } = refFor(chat, viewer);
  if (chatType === 'group') return world.groups.get(chatId)?.name ?? '';
  if (chatType === 'channel') return world.channels.get(chatId)?.title ?? '';
  if (chatType === 'bot') return world.bots.get(chatId)?.name ?? '';
  if (chatType === 'user') {
    const person = world.people.get(chatId);
    return person ? userRecord(person).name : '';
  }
  const post = world.messages.get(chatId);
  if (!post) return '';
  const author = isStory(world, post) && world.people.get(post.from);
  return author ? userRecord(author).name : titleOf(world, post.chat, viewer);
};

interface Ring {
  callId: string;
  seq: number;
  media: 'audio' | 'video';
  from: { userId: number; name: string | null; avatar: string | null };
  createdAt: number;
}

const pushCall = (
  backend: Backend,
  userId: number,
  data: Record<string, string>,
  exceptUuid?: string,
) => {
  for (const { uuid, deviceToken, person } of devicesOf(backend)) {
    if (person.id === userId && uuid !== exceptUuid) backend.pushes.send(deviceToken, { data });
  }
};

/** To connected devices, too: an app in the background may still hold its line. */
export const pushRing = (backend: Backend, userId: number, ring: Ring) => {
  const { from, ...facts } = ring;
  const incomingCall = {
    eventId: randomUUID(),
    serverCallId: ring.callId,
    hasVideo: ring.media === 'video',
    startedAt: new Date(ring.createdAt).toISOString(),
    caller: {
      id: String(from.userId),
      displayName: from.name ?? '',
      avatarUrl: from.avatar ?? '',
    },
    metadata: { ...facts, to: { userId } },
  };
  const body = JSON.stringify(incomingCall);
  pushCall(backend, userId, { messageType: 'incomingCall', incomingCall: body });
};

export const pushCancelledRing = (
  backend: Backend,
  userId: number,
  callId: string,
  exceptUuid?: string,
) => {
  const cancelCall = JSON.stringify({ serverCallId: callId });
  pushCall(backend, userId, { messageType: 'cancelCall', cancelCall }, exceptUuid);
};
