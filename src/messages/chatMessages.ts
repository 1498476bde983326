import { isEqual } from '@/lib/isEqual';
import { keyMap, type KeyMap } from '@/store/keyMap';

import { carryMedia, carryShown } from './attachments';
import { decodeEntities } from './decodeEntities';
import { insertId, mergePageIds, placeAfter, sortedIds } from './order';
import { previewFacts } from './previewFacts';
import type { Message } from './types';

/** The loaded messages of one chat. `ids` and the keys of `entities` are the same set. */
export interface ChatMessages {
  readonly entities: KeyMap<number, Message>;
  /** As shown, the oldest first. A page doesn't move what is here, even when it knows another date. */
  readonly ids: readonly number[];
  /** The server may have older messages. */
  readonly hasMore: boolean;
  /** The first page has come, from the server or from the cache. */
  readonly loaded: boolean;
}

export const EMPTY_CHAT: ChatMessages = {
  entities: keyMap(),
  ids: [],
  hasMore: true,
  loaded: false,
};

/** Equal fields keep their identity, so that a row is drawn again only for a real change. */
const withFields = (message: Message, fields: Partial<Message>): Message => {
  const changes = Object.entries(fields).filter(
    ([name, value]) => !isEqual(message[name as keyof Message], value),
  );
  return changes.length ? { ...message, ...Object.fromEntries(changes) } : message;
};

export const putMessage = (chat: ChatMessages, message: Message): ChatMessages => {
  const entities = chat.entities.set(message.id, message);
  if (entities === chat.entities) return chat;
  const isNew = !chat.entities.has(message.id);
  return { ...chat, entities, ids: isNew ? insertId(chat.ids, message, entities) : chat.ids };
};

export const removeMessage = (chat: ChatMessages, messageId: number): ChatMessages => {
  if (!chat.entities.has(messageId)) return chat;
  return {
    ...chat,
    entities: chat.entities.delete(messageId),
    ids: chat.ids.filter((id) => id !== messageId),
  };
};

/** Puts the message, which may have a new id, where everybody else sees it. */
const replace = (chat: ChatMessages, oldId: number, message: Message) =>
  putMessage(removeMessage(chat, oldId), message);

export const keepMessages = (chat: ChatMessages, keep: (id: number) => boolean): ChatMessages => {
  const ids = chat.ids.filter(keep);
  if (ids.length === chat.ids.length) return chat;
  return { ...chat, ids, entities: keyMap(ids.map((id) => [id, chat.entities.get(id)!])) };
};

/** Pending and failed messages live only here; the server can't bring them back. */
export const keepUnsent = (chat: ChatMessages): ChatMessages => ({
  ...keepMessages(chat, (id) => id < 0),
  hasMore: true,
  loaded: false,
});

export const updateMessage = (
  chat: ChatMessages,
  messageId: number,
  change: (message: Message) => Partial<Message>,
): ChatMessages => {
  const message = chat.entities.get(messageId);
  return message ? putMessage(chat, withFields(message, change(message))) : chat;
};

export const markRead = (chat: ChatMessages, messageIds: readonly number[]) =>
  messageIds
    .filter((id) => chat.entities.get(id)?.unread)
    .reduce((next, id) => updateMessage(next, id, () => ({ unread: 0 })), chat);

export const findByClientId = (chat: ChatMessages, clientId: string) =>
  chat.ids.find((id) => chat.entities.get(id)?.clientId === clientId);

const mergeRecords = (chat: ChatMessages, messages: readonly Message[]) =>
  messages.reduce((entities, message) => {
    const known = entities.get(message.id);
    if (!known) return entities.set(message.id, message);
    const attachments = message.attachments && carryShown(message.attachments, known.attachments);
    return entities.set(
      message.id,
      withFields(known, { ...message, ...(attachments && { attachments }) }),
    );
  }, chat.entities);

/** The same chat when nothing in it is new. */
const changed = (chat: ChatMessages, next: ChatMessages) =>
  (Object.keys(next) as (keyof ChatMessages)[]).every((name) => next[name] === chat[name])
    ? chat
    : next;

/**
 * Whether an own message may be the one of which this is the server's copy. Only the words tell: one that
 * was sent from another device at the same time may read the same.
 */
const isCopyOf = (copy: Message) => {
  const text = typeof copy.text === 'string' ? decodeEntities(copy.text) : null;
  const holdsMore = !!copy.attachments?.length || Object.keys(previewFacts(copy)).length > 0;
  return ({ from, text: written, attachments, follows = 0 }: Message) =>
    follows < copy.id &&
    from === copy.from &&
    !!attachments?.length === holdsMore &&
    written === text;
};

const findPending = (chat: ChatMessages, copy: Message) => {
  // What is on its way stands last.
  if (!chat.ids.length || chat.ids.at(-1)! > 0) return undefined;
  return chat.ids
    .filter((id) => id < 0)
    .map((id) => chat.entities.get(id)!)
    .filter(({ pending, waitsFor }) => pending && !waitsFor)
    .find(isCopyOf(copy));
};

/** Puts back an own message that waited for its answer when the app ended. Its copy may be here already. */
export const restoreOwn = (chat: ChatMessages, own: Message): ChatMessages => {
  const copy = own.waitsFor
    ? undefined
    : chat.entities
        .values()
        .find((message) => message.id > 0 && !message.clientId && isCopyOf(message)(own));
  return copy
    ? updateMessage(chat, copy.id, () => ({ clientId: own.clientId }))
    : putMessage(chat, own);
};

/** An own message keeps its row when the server's copy comes, and shows what the server still works on. */
const confirm = (chat: ChatMessages, copy: Message) => {
  const own = findPending(chat, copy);
  if (!own) return chat;
  return replace(chat, own.id, {
    ...copy,
    clientId: own.clientId,
    mentions: copy.mentions?.length ? copy.mentions : own.mentions,
    attachments: carryMedia(copy.attachments, own.attachments),
  });
};

/** After a lost connection, copies come in pages. */
const confirmAll = (chat: ChatMessages, page: readonly Message[]) =>
  page.reduce((next, copy) => (next.entities.has(copy.id) ? next : confirm(next, copy)), chat);

export const mergePage = (held: ChatMessages, page: readonly Message[], hasMore: boolean) => {
  const chat = confirmAll(held, page);
  const entities = mergeRecords(chat, page);
  const freshIds = new Set(page.map(({ id }) => id).filter((id) => !chat.entities.has(id)));
  const fresh = [...freshIds].map((id) => entities.get(id)!);
  const ids = mergePageIds(chat.ids, fresh, entities);
  return changed(held, { entities, ids, hasMore, loaded: true });
};

export const mergeSync = (held: ChatMessages, messages: readonly Message[]) => {
  const chat = confirmAll(held, messages);
  const entities = mergeRecords(chat, messages);
  const ids = sortedIds(entities);
  return changed(held, { ...chat, entities, ids: isEqual(ids, chat.ids) ? chat.ids : ids });
};

export const receive = (chat: ChatMessages, message: Message): ChatMessages => {
  const known = chat.entities.get(message.id);
  if (!known) {
    const confirmed = confirm(chat, message);
    return confirmed === chat ? putMessage(chat, message) : confirmed;
  }
  const attachments = carryMedia(message.attachments, known.attachments);
  const next = withFields(known, { ...message, attachments });
  return next.date === known.date ? putMessage(chat, next) : replace(chat, known.id, next);
};

/** The first attempt to send it begins. */
export const depart = (chat: ChatMessages, tempId: number) => {
  const own = chat.entities.get(tempId);
  return own?.waitsFor ? replace(chat, tempId, { ...own, waitsFor: undefined }) : chat;
};

export interface Receipt {
  tempId: number;
  clientId: string;
  id: number;
  /** Unix seconds, with a fraction that tells messages of one second apart. */
  order?: number;
}

/** The server has taken an own message and tells its id. */
export const acknowledge = (
  chat: ChatMessages,
  { tempId, clientId, id, order }: Receipt,
): ChatMessages => {
  const own = chat.entities.get(tempId);
  const copy = chat.entities.get(id);
  if (own) {
    if (copy) return replace(chat, tempId, { ...copy, clientId });
    const date = order ? Math.floor(order) : own.date;
    // Nobody has read it yet.
    const sent = { id, order, date, unread: 1, pending: false, follows: undefined };
    return replace(chat, tempId, { ...own, ...sent });
  }
  const rowId = findByClientId(chat, clientId);
  if (rowId === undefined || rowId === id) return chat;
  // Another device's message with the same words has taken the row.
  const freed = updateMessage(chat, rowId, () => ({ clientId: undefined }));
  return updateMessage(freed, id, () => ({ clientId }));
};

/** Stays in sight, below what has come since it was written. */
export const fail = (chat: ChatMessages, tempId: number) => {
  const before = chat.entities.get(chat.ids[chat.ids.indexOf(tempId) - 1] ?? 0);
  return updateMessage(chat, tempId, ({ date }) => ({
    ...placeAfter(before, date),
    pending: false,
    waitsFor: undefined,
    failed: true,
  }));
};
