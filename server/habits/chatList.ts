/** The chat list, told in other ways. */
import type { TimelineItem } from '@/chats/types';

import type { Fields } from './fields';
import type { Mood } from './mood';

const MAPS: Record<string, string> = {
  group: 'groups',
  user: 'users',
  channel: 'channels',
  bot: 'bots',
};

/** The page with other records of its chats. */
const withRecords = (page: Fields, retold: (record: Fields, item: TimelineItem) => Fields) => {
  const told: Fields = { ...page };
  for (const item of page.items as TimelineItem[]) {
    const records = told[MAPS[item.type]] as Record<number, Fields>;
    told[MAPS[item.type]] = { ...records, [item.id]: retold(records[item.id], item) };
  }
  return told;
};

/** Without the authors of last messages in groups. */
const onlyListed = (page: Fields) => {
  const items = page.items as TimelineItem[];
  const listed = new Set(items.map(({ id, type }) => (type === 'user' ? String(id) : '')));
  const users = Object.entries(page.users as Fields).filter(([id]) => listed.has(id));
  return { ...page, users: Object.fromEntries(users) };
};

const noneAsNull = (page: Fields) =>
  withRecords(page, (record) =>
    'message' in record ? { ...record, message: record.message ?? null } : record,
  );

export const chatListForm = (mood: Mood, page: Fields) => {
  const told = mood.has('unnamed') ? onlyListed(page) : page;
  return mood.has('brief') ? noneAsNull(told) : told;
};

interface Device {
  device: string;
  /** It says that it holds the list. */
  hasList: boolean;
  /** Of the newest message that there ever was. */
  lastOrderIn: (item: TimelineItem) => number;
}

/** What each device was first told of its chats. Until something happens in a chat, the device holds just that. */
export class ToldChats {
  private readonly told = new Map<string, string>();

  withoutHeld(page: Fields, { device, hasList, lastOrderIn }: Device) {
    return withRecords(page, (record, item) => {
      const { message, avatar, ...rest } = record;
      const key = `${device} ${item.type}:${item.id}`;
      const now = JSON.stringify([message, avatar, lastOrderIn(item)]);
      if (!hasList && !this.told.has(key)) this.told.set(key, now);
      if (!hasList || this.told.get(key) !== now) return record;
      // That there is none is always said.
      return { ...rest, ...(!message && { message }), ...(!avatar && { avatar }) };
    });
  }
}
