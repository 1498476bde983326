import { isEqual } from '@/lib/isEqual';
import { hasId } from '@/lib/readers';
import { chatKey, type ChatKey, type ChatType } from '@/store/chatKey';
import type { KeyMap } from '@/store/keyMap';

import type { Bot, ChatPreview, Room, TimelineBot, TimelineChannel, TimelineItem } from './types';

export type ById<T> = Partial<Record<number, T>>;
export type Previews = KeyMap<ChatKey, ChatPreview>;

/** The chat list as the server sends it, whole or in parts. */
export interface Timeline {
  items: TimelineItem[];
  rooms: ById<Room>;
  users?: ById<{ message?: ChatPreview | null }>;
  channels?: ById<TimelineChannel>;
  /** Missing when the server said nothing about bots. */
  bots?: ById<TimelineBot>;
  /** The server listed the chats with all that belongs to them, at least the first page of them. */
  full?: boolean;
  /** The server was told that this device has the list, so it may leave out what is as it was. */
  isBrief?: boolean;
}

interface Records {
  rooms: ById<Room>;
  channels: ById<TimelineChannel>;
  bots: ById<Bot>;
  previews: Previews;
}

/** A preview that says nothing new leaves the map as it is. */
export const withPreview = (previews: Previews, key: ChatKey, preview: ChatPreview) =>
  isEqual(previews.get(key), preview) ? previews : previews.set(key, preview);

const listOf = <T extends { id: number }>(records?: ById<T>) =>
  Object.values(records ?? {}).filter(hasId<T>);

/** Records that bring nothing new stay the same objects, so that their rows aren't drawn again. */
const mergeRecords = <Held, Received extends { id: number }>(
  held: ById<Held>,
  received: ById<Received> | undefined,
  merge: (held: Held | undefined, received: Received) => Held,
) => {
  const changed = listOf(received)
    .map((record) => [record.id, merge(held[record.id], record)] as const)
    .filter(([id, record]) => !isEqual(held[id], record));
  return changed.length ? { ...held, ...Object.fromEntries(changed) } : held;
};

const overlay = <T>(held: T | undefined, received: T): T => ({ ...held, ...received });

/** What the list says of each chat's last message: null where there is none, nothing where it is as it was. */
export const lastMessagesIn = ({ rooms, users = {}, channels, bots }: Timeline) => {
  const people = Object.entries(users).map(([id, user]) => ({
    id: Number(id),
    message: user?.message,
  }));
  const chats = {
    group: listOf(rooms),
    user: people,
    channel: listOf(channels),
    bot: listOf(bots),
  };
  return Object.entries(chats)
    .flatMap(([type, records]) =>
      records.map(({ id, message }) => ({ chatId: id, chatType: type as ChatType, message })),
    )
    .filter(({ chatId }) => Number.isInteger(chatId));
};

const mergePreviews = (previews: Previews, timeline: Timeline) => {
  const { items, isBrief } = timeline;
  const listed = new Set(items.map(({ id, type }) => chatKey(id, type)));
  const lastMessages = lastMessagesIn(timeline);
  // Some servers leave out what there isn't. That can be told only where they name others.
  const isNoneLeftOut = !isBrief && lastMessages.some(({ message }) => message);
  for (const { chatId, chatType, message } of lastMessages) {
    const key = chatKey(chatId, chatType);
    const held = previews.get(key);
    if (message) {
      const { id, date, deletedAt } = message;
      // The list doesn't tell of calls; the message itself has.
      const call = held?.id === id && held.call ? { call: held.call } : undefined;
      // Until another is found in the place of a deleted one, the row keeps its words.
      const preview = deletedAt ? { ...held, id, date } : { ...message, ...call };
      previews = withPreview(previews, key, preview);
    } else if (message === null || isNoneLeftOut) {
      // What is still being sent has no id of the server's.
      if (held && held.id > 0 && listed.has(key)) previews = previews.delete(key);
    }
  }
  return previews;
};

export const mergeTimeline = (held: Records, timeline: Timeline): Records => ({
  rooms: mergeRecords(held.rooms, timeline.rooms, overlay),
  channels: mergeRecords(held.channels, timeline.channels, overlay),
  bots: mergeRecords(held.bots, timeline.bots, (bot, { name, avatar, handle }) =>
    mergeBotInfo(bot, { name, avatar, handle }),
  ),
  previews: mergePreviews(held.previews, timeline),
});

/** Lays what is known of a bot over its record. A handle that was seen once outlives a reply without one. */
export const mergeBotInfo = (held: Bot = {}, info: Bot): Bot => {
  const known = Object.entries(info).filter(([, value]) => value !== undefined);
  const merged: Bot = { ...held, ...Object.fromEntries(known) };
  if (info.handle === null) merged.handle = held.handle ?? null;
  return merged;
};
