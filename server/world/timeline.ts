import type { ChatPreview, MediaCounts, Room, TimelineItem } from '@/chats/types';

import { historyPage, removedBetween, unreadIn } from './pages';
import type { Chat, StoredMessage } from './records';
import { userRecord } from './views';
import { refFor, type World } from './world';

type Last = StoredMessage & { deletedAt?: number };

const preview = (message: Last): ChatPreview => {
  const media: MediaCounts = {};
  for (const { type } of message.media ?? []) {
    const kind = type as keyof MediaCounts;
    media[kind] = (media[kind] ?? 0) + 1;
  }
  const call = message.attachments?.find((attachment) => attachment.type === 'call');
  return {
    id: message.id,
    date: message.date,
    from: message.from,
    text: message.text,
    media: message.media && media,
    forward: message.forward?.length,
    postId: message.postId,
    call: call?.media,
    deletedAt: message.deletedAt,
  };
};

interface Row {
  chat: Chat;
  item: TimelineItem;
  last?: Last;
}

/** One-to-one and bot chats show only once somebody has written. */
const timelineRows = (chats: Iterable<Chat>, viewer: number, withRemoved = false) => {
  const rows: Row[] = [];
  for (const chat of chats) {
    const [shown] = historyPage(chat, viewer, 0, 1);
    if (!shown && chat.type !== 'group' && chat.type !== 'channel') continue;
    const removed = withRemoved ? removedBetween(chat, viewer, shown?.order ?? 0, Infinity) : [];
    const last: Last | undefined = removed.at(-1) ?? shown;
    const { chatId, chatType } = refFor(chat, viewer);
    rows.push({
      chat,
      last,
      item: { id: chatId, type: chatType, order: last?.order ?? chat.newestOrder },
    });
  }
  return rows.sort((a, b) => b.item.order - a.item.order);
};

/** The chat list, newest first: a page of `first` chats, then pages of `further`. */
export const timelinePages = (
  world: World,
  viewer: number,
  { first, further, withRemoved }: { first: number; further: number; withRemoved: boolean },
) => {
  const rows = timelineRows(world.chatsOf(viewer), viewer, withRemoved);
  const pages = [timelinePage(world, viewer, rows.slice(0, first))];
  for (let start = first; start < rows.length; start += further) {
    pages.push(timelinePage(world, viewer, rows.slice(start, start + further)));
  }
  return pages;
};

/** The part of the list that tells of these chats. */
export const timelineOf = (world: World, viewer: number, chats: Chat[]) =>
  timelinePage(world, viewer, timelineRows(chats, viewer));

const timelinePage = (world: World, viewer: number, rows: Row[]) => {
  const page = {
    items: rows.map(({ item }) => item),
    groups: {} as Record<number, Room>,
    users: {} as Record<number, ReturnType<typeof userRecord> & { message?: ChatPreview }>,
    channels: {} as Record<number, object>,
    bots: {} as Record<number, object>,
  };
  for (const { chat, item, last } of rows) {
    const message = last && preview(last);
    // The list names the authors of last messages.
    const author = last && world.people.get(last.from);
    if (author) page.users[author.id] ??= userRecord(author);

    const person = item.type === 'user' && world.people.get(item.id);
    const group = item.type === 'group' && world.groups.get(item.id);
    const channel = item.type === 'channel' && world.channels.get(item.id);
    const bot = item.type === 'bot' && world.bots.get(item.id);
    if (person) page.users[item.id] = { ...userRecord(person), message };
    if (group) {
      const { id, name, avatar, owner } = group;
      page.groups[id] = { id, name, avatar, author: owner, message };
    }
    if (channel) {
      const { id, title, avatar, description } = channel;
      const unread = unreadIn(chat, viewer).length;
      page.channels[id] = { id, title, avatar, description, unread, message };
    }
    if (bot) {
      const { id, name, avatar, handle } = bot;
      page.bots[id] = { id, name, avatar, handle, message };
    }
  }
  return page;
};
