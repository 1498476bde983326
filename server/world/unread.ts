import type { ChatType } from '@/store/chatKey';

import { unreadIn } from './pages';
import type { Person } from './records';
import { clientKey, refFor, type World } from './world';

const UNREAD_FIELDS = {
  user: 'items',
  group: 'itemsRoom',
  'external-resource': 'itemsResource',
  bot: 'itemsBot',
} as const;

const COUNT_FIELDS: Partial<
  Record<ChatType, 'chatsUsers' | 'chatsGroups' | 'chatsBots' | 'chatsChannels'>
> = {
  user: 'chatsUsers',
  group: 'chatsGroups',
  bot: 'chatsBots',
  channel: 'chatsChannels',
};

export const unreadSnapshot = (world: World, person: Person) => {
  const snapshot = {
    total: 0,
    items: {} as Record<number, number[]>,
    itemsRoom: {} as Record<number, number[]>,
    itemsResource: {} as Record<number, number[]>,
    itemsBot: {} as Record<number, number[]>,
    refMessageIds: [] as number[],
    channelsUnread: {} as Record<number, number>,
    chatsUsers: 0,
    chatsGroups: 0,
    chatsBots: 0,
    chatsChannels: 0,
  };
  for (const chat of world.chatsOf(person.id)) {
    const unread = unreadIn(chat, person.id);
    if (!unread.length) continue;
    const { chatId } = refFor(chat, person.id);
    snapshot.total += unread.length;
    if (chat.type === 'channel') snapshot.channelsUnread[chatId] = unread.length;
    else {
      snapshot[UNREAD_FIELDS[chat.type]][chatId] = unread.map(({ id }) => id);
      for (const { id, mentioned } of unread) {
        if (mentioned.includes(person.id)) snapshot.refMessageIds.push(id);
      }
    }
    const count = COUNT_FIELDS[chat.type];
    if (count && !person.muted.has(clientKey(chat, person.id))) snapshot[count] += 1;
  }
  return snapshot;
};
