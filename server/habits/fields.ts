/** The same records in other words. */
import type { Mood } from './mood';

export type Fields = Record<string, unknown>;

export const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/**
 * True for a missing value, 0, '0', '', false, [] and {}, but not for `{ like: 0 }`, which has a
 * key.
 */
export const isEmpty = (value: unknown) =>
  !value || value === '0' || (typeof value === 'object' && !Object.keys(value).length);

/** How each kind of record may say that there is nothing; `undefined` leaves the field out. */
const EMPTY_FORMS: Record<string, Record<string, unknown[]>> = {
  message: {
    attachments: [undefined, []],
    deletedAt: [undefined, null],
    entities: [undefined, []],
    imageUrl: [undefined, null],
    inlineKeyboard: [undefined, null, []],
    mentions: [undefined, []],
    reactions: [{}, { like: 0 }],
    reactionsOrder: [undefined, []],
    updatedAt: [undefined, 0, '0'],
    userReaction: [undefined, null],
    userReactions: [undefined, []],
  },
  user: {
    avatar: [null, ''],
    avatarLarge: [undefined, ''],
    handle: [undefined, null],
  },
  unread: {
    items: [undefined, {}],
    itemsRoom: [undefined, {}],
    itemsResource: [undefined, {}],
    itemsBot: [undefined, {}],
    refMessageIds: [undefined, []],
  },
  messageWasEdited: {
    entities: [undefined, []],
    links: [undefined, []],
    mentions: [undefined, []],
  },
  channelSticky: {
    stickyPostId: [undefined, null],
  },
};

/**
 * Records are known by their fields, wherever they are nested; the type of the event or answer
 * counts only when none of these fit.
 */
const kindOf = (record: Fields, type: string) => {
  if ('date' in record && 'order' in record && 'text' in record) return 'message';
  if ('avatarLarge' in record) return 'user';
  if ('refMessageIds' in record) return 'unread';
  return type;
};

const emptyOtherwise = (mood: Mood, kind: string, record: Fields) => {
  for (const [name, forms] of Object.entries(EMPTY_FORMS[kind] ?? {})) {
    // A missing field is empty too, so it may appear here as null or an empty list. Fields that
    // say something are left alone.
    if (!isEmpty(record[name])) continue;
    const form = mood.formOf(`${kind}.${name}`, forms);
    if (form === undefined) delete record[name];
    else record[name] = form;
  }
};

const asOlder = (mood: Mood, kind: string, record: Fields) => {
  if (kind === 'message') {
    // Turns true into 1 and false into 0.
    record.unread = Number(record.unread);
    if (record.updatedAt) record.updatedAt = String(record.updatedAt);
  }
  if (kind !== 'unread') return;
  // Counts of chats came with time, those of channels last.
  const missing = ['chatsChannels', ...mood.formOf(kind, [[], ['chatsUsers', 'chatsGroups']])];
  for (const name of missing) delete record[name];
};

const asNewer = (kind: string, record: Fields) => {
  if ('id' in record) Object.assign(record, { revision: 3, badge: { id: 5 } });
  const isBare = kind === 'message' && isEmpty(record.attachments);
  // Goes by the id, so the same message gets the poll every time it is told: 9 does, 10 doesn't.
  // Attachments that are there are never replaced.
  if (isBare && Number(record.id) % 3 === 0) record.attachments = [{ type: 'poll', id: 5 }];
};

/** The value with all records in it, which belongs to an event or answer of the type. */
export const retell = (mood: Mood, type: string, value: unknown): unknown => {
  if (Array.isArray(value)) return value.map((item) => retell(mood, type, item));
  if (!isRecord(value)) return value;
  // A new record, so the deletions and changes below don't touch the one that the server holds.
  const told: Fields = {};
  for (const [key, held] of Object.entries(value)) told[key] = retell(mood, type, held);
  // Found before the fields are changed: `emptyOtherwise` may delete `avatarLarge` or
  // `refMessageIds`, by which the kind is recognized.
  const kind = kindOf(told, type);
  if (mood.has('empty')) emptyOtherwise(mood, kind, told);
  if (mood.has('older')) asOlder(mood, kind, told);
  if (mood.has('newer')) asNewer(kind, told);
  return told;
};

/** When there was only one pinned message. */
export const singlePinned = (pinned: Fields) => {
  const ids = pinned.stickyMessageIds as number[];
  // No ids give `stickyMessageId: null` and [7] gives 7. Two or more don't fit into one field, so
  // that record stays as it is.
  return ids.length < 2 ? { stickyMessageId: ids[0] ?? null } : pinned;
};
