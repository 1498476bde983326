import { isEqual } from '@/lib/isEqual';
import { keyMap, type KeyMap } from '@/store/keyMap';

import { decodeEntities } from './decodeEntities';
import { insertId, mergePageIds, sortedIds } from './order';
import type { Attachment, Message } from './types';

/** The loaded messages of one chat. `ids` and the keys of `entities` are the same set. */
export interface ChatMessages {
  readonly entities: KeyMap<number, Message>;
  /** As shown, the oldest first. An id keeps its place here even when its message turns out older. */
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
export const withFields = (message: Message, fields: Partial<Message>): Message => {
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

/** The new message takes the old one's place in the list. */
const replace = (chat: ChatMessages, oldId: number, message: Message): ChatMessages => ({
  ...chat,
  entities: chat.entities.delete(oldId).set(message.id, message),
  ids: chat.ids.map((id) => (id === oldId ? message.id : id)),
});

export const removeMessage = (chat: ChatMessages, messageId: number): ChatMessages => {
  if (!chat.entities.has(messageId)) return chat;
  return {
    ...chat,
    entities: chat.entities.delete(messageId),
    ids: chat.ids.filter((id) => id !== messageId),
  };
};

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
    return entities.set(message.id, known ? withFields(known, message) : message);
  }, chat.entities);

/** The same chat when nothing in it is new. */
const changed = (chat: ChatMessages, next: ChatMessages) =>
  (Object.keys(next) as (keyof ChatMessages)[]).every((name) => next[name] === chat[name])
    ? chat
    : next;

export const mergePage = (chat: ChatMessages, page: readonly Message[], hasMore: boolean) => {
  const entities = mergeRecords(chat, page);
  const freshIds = new Set(page.map(({ id }) => id).filter((id) => !chat.entities.has(id)));
  const fresh = [...freshIds].map((id) => entities.get(id)!);
  const ids = mergePageIds(chat.ids, fresh, entities);
  return changed(chat, { entities, ids, hasMore, loaded: true });
};

export const mergeSync = (chat: ChatMessages, messages: readonly Message[]) => {
  const entities = mergeRecords(chat, messages);
  const ids = sortedIds(entities);
  return changed(chat, { ...chat, entities, ids: isEqual(ids, chat.ids) ? chat.ids : ids });
};

/** Pending messages have temporary ids; a text sent twice leaves open whose copy has come. */
const findPending = (chat: ChatMessages, text: string) => {
  const matches = chat.ids
    .filter((id) => id < 0)
    .map((id) => chat.entities.get(id)!)
    .filter((message) => message.pending && !message.uploading && message.text === text);
  return { match: matches.at(0), isAmbiguous: matches.length > 1 };
};

const hasLocalMedia = (attachments: Attachment[] = []) =>
  attachments.some(({ type }) => ['image', 'video', 'videoNote', 'audio'].includes(type));

/** The server's copy of an own message: its row stays where it is and keeps showing the local files. */
const confirmed = (own: Message, message: Message, isAmbiguous: boolean): Message => ({
  ...message,
  clientId: own.clientId,
  mentions: message.mentions?.length ? message.mentions : own.mentions,
  attachments:
    !isAmbiguous && hasLocalMedia(own.attachments) ? own.attachments : message.attachments,
});

export const receive = (
  chat: ChatMessages,
  message: Message,
  ownPendingText: string | undefined,
): ChatMessages => {
  const known = chat.entities.get(message.id);
  if (known) {
    const attachments = known.attachments?.length ? known.attachments : message.attachments;
    return putMessage(chat, withFields(known, { ...message, attachments }));
  }
  if (typeof ownPendingText !== 'string') return putMessage(chat, message);
  const { match, isAmbiguous } = findPending(chat, decodeEntities(ownPendingText));
  if (!match) return putMessage(chat, message);
  return replace(chat, match.id, confirmed(match, message, isAmbiguous));
};

export const acknowledge = (
  chat: ChatMessages,
  tempId: number,
  sent: { id: number; order: number },
): ChatMessages => {
  const own = chat.entities.get(tempId);
  if (!own) return chat;
  // The server's copy came first and wasn't recognised as this message.
  if (chat.entities.has(sent.id)) return removeMessage(chat, tempId);
  return replace(chat, tempId, { ...own, ...sent, pending: false, failed: false });
};
