/** Keeps on the device what waits to be sent, in case the app ends before. Nobody waits for the storage. */
import { asFlag, asId, asListOf, asNumber, asOpenRecord, asText } from '@/lib/readers';
import { cacheStorage } from '@/lib/storage';
import { userKey } from '@/lib/userStorage';
import { warnBg } from '@/lib/warnBg';
import { chatFields } from '@/store/chatKey';

import { asMessageFields } from '../readers';
import type { Message } from '../types';
import type { OutgoingMessage } from './payload';

/** One part of a send. */
export interface Unsent extends OutgoingMessage {
  afterLocalId?: string;
  /** The server may have it already. */
  hasDeparted?: boolean;
  /** As it is shown. Its id tells its place among the others: the later, the lower. */
  message: Message;
}

/** What the storage is to hold under each key: a text, or null for nothing. */
const wanted = new Map<string, string | null>();
const busy = new Set<string>();

/** Slow storage gets only the last word on each message. */
const store = async (key: string, value: string | null) => {
  wanted.set(key, value);
  if (busy.has(key)) return;
  busy.add(key);
  // The message itself goes out first.
  await null;
  for (let next = wanted.get(key); next !== undefined; next = wanted.get(key)) {
    wanted.delete(key);
    try {
      await (next === null ? cacheStorage.remove(key) : cacheStorage.set(key, next));
    } catch (error) {
      warnBg('outbox.keep', error);
    }
  }
  busy.delete(key);
};

/** The stored side of one message. */
export const unsentRecord = (userId: number, unsent: Unsent) => {
  const key = userKey('unsentMessage', userId, unsent.localId);
  return {
    keep: () => void store(key, JSON.stringify(unsent)),
    departed() {
      if (!unsent.hasDeparted) void store(key, JSON.stringify({ ...unsent, hasDeparted: true }));
    },
    drop: () => void store(key, null),
  };
};

const asUnsent = asOpenRecord(
  {
    ...chatFields,
    localId: asText,
    afterLocalId: asText,
    replyTo: asId,
    forward: asListOf(asId),
    postId: asId,
    noPreview: asFlag,
    silent: asFlag,
    hasDeparted: asFlag,
    message: asOpenRecord({ id: asNumber, follows: asId }, 'id'),
  },
  'chatId',
  'chatType',
  'localId',
  'message',
);

const parse = (stored: string | null): Unsent | undefined => {
  try {
    const unsent = asUnsent(JSON.parse(stored ?? ''));
    const message = unsent && asMessageFields({ ...unsent.message, id: undefined });
    if (!message) return undefined;
    const { id, follows } = unsent.message;
    const { text = '', date = 0, mentions, entities } = message;
    return {
      ...unsent,
      text,
      mentions,
      entities,
      message: { ...message, id, follows, text, date },
    } as Unsent;
  } catch {
    return undefined;
  }
};

/** Oldest first. */
export const readUnsent = async (userId: number) => {
  const keys = await cacheStorage.keys(userKey('unsentMessage', userId));
  // One that can't be read keeps none of the others away.
  const read = async (key: string) => parse(await cacheStorage.get(key).catch(() => null));
  const found = await Promise.all(keys.map(read));
  return found.filter((unsent) => unsent !== undefined).sort((a, b) => b.message.id - a.message.id);
};
