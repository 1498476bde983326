import type { ServerResponse } from 'node:http';

import { decodeEntities } from '@/messages/decodeEntities';
import { notifyMessageText } from '@/messages/previewFacts';
import type { PushMessage } from '@/platform/push/pushMessaging.types';

import type { Backend } from '../backend';
import type { Chat, StoredMessage } from '../world/records';
import { userRecord } from '../world/views';
import { clientKey, refFor, type World } from '../world/world';

/** Stands in for the phones' push service: a page listens under the token that it goes by. */
export class Pushes {
  private readonly pages = new Map<string, ServerResponse>();

  listen(token: string, response: ServerResponse) {
    response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' });
    response.flushHeaders();
    this.pages.set(token, response);
    response.on('close', () => this.pages.delete(token));
  }

  send(token: string, push: PushMessage) {
    this.pages.get(token)?.write(`data: ${JSON.stringify(push)}\n\n`);
  }
}

/** Tells the devices that want it and aren't connected, the only ones that don't know yet. */
export const pushMessage = ({ world, connections, pushes }: Backend, message: StoredMessage) => {
  const { chat, from, id } = message;
  for (const [uuid, { deviceToken, receiver }] of world.pushDevices) {
    const person = world.people.get(receiver ?? 0);
    if (!deviceToken || !person || person.id === from || !chat.members.has(person.id)) continue;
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
  return post ? titleOf(world, post.chat, viewer) : '';
};
