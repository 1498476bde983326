import { isEqual } from '@/lib/isEqual';
import { keyMap, type KeyMap } from '@/store/keyMap';

import { applyEditedMedia, mergeAttachments } from './attachments';
import { decodeEntities } from './decodeEntities';
import { insertId, mergePageIds, placeAfter, sortedIds } from './order';
import { previewFacts } from './previewFacts';
import type { Attachment, Message } from './types';

/** The loaded messages of one chat. `ids` and the keys of `entities` are the same set. */
export interface ChatMessages {
  readonly entities: KeyMap<number, Message>;
  /** As shown, the oldest first. A page doesn't move what is here, even when it knows another date. */
  readonly ids: readonly number[];
  /** The server may have older messages. */
  readonly hasMore: boolean;
  /** Nobody waits for the first page: it has come, from the server or from the cache, or was refused. */
  readonly loaded: boolean;
  /** Until a page comes, the chat needn't be as empty as it looks. */
  readonly isRefused: boolean;
}

export const EMPTY_CHAT: ChatMessages = {
  entities: keyMap(),
  ids: [],
  hasMore: true,
  loaded: false,
  isRefused: false,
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

/** Deleted, on whatever device. What is older than the loaded messages may still be there. */
export const isGone = ({ entities, ids, loaded, hasMore }: ChatMessages, messageId: number) => {
  const oldest = ids.find((id) => id > 0) ?? Infinity;
  return loaded && !entities.has(messageId) && (!hasMore || oldest < messageId);
};

export const findByClientId = (chat: ChatMessages, clientId: string) =>
  chat.ids.find((id) => chat.entities.get(id)?.clientId === clientId);

/** What a record of the server leaves out, it says to be empty: some always, the rest with what it belongs to. */
const emptied = (known: Message, { text, reactions }: Message): Partial<Message> => ({
  inlineKeyboard: known.inlineKeyboard && [],
  imageUrl: known.imageUrl && null,
  ...(text !== undefined &&
    decodeEntities(text) !== decodeEntities(known.text ?? '') && {
      entities: known.entities && [],
      links: known.links && [],
      mentions: known.mentions && [],
    }),
  ...(reactions && {
    reactionsOrder: known.reactionsOrder && [],
    userReaction: known.userReaction && null,
    userReactions: known.userReactions && [],
  }),
});

const mergeMessage = (known: Message, message: Message) => {
  const { standsFor } = known;
  return withFields(known, {
    ...emptied(known, message),
    ...message,
    attachments: mergeAttachments(message, known),
    follows: undefined,
    ...(standsFor &&
      message.attachments && { standsFor: { ...standsFor, attachments: message.attachments } }),
  });
};

const mergeRecords = (chat: ChatMessages, messages: readonly Message[]) =>
  messages.reduce((entities, message) => {
    const known = entities.get(message.id);
    return entities.set(message.id, known ? mergeMessage(known, message) : message);
  }, chat.entities);

/** The same chat when nothing in it is new. */
const changed = (chat: ChatMessages, next: ChatMessages) =>
  (Object.keys(next) as (keyof ChatMessages)[]).every((name) => next[name] === chat[name])
    ? chat
    : next;

/** The server may add others to a mere text. */
const SENT_KINDS = new Set(['image', 'video', 'audio', 'videoNote', 'forward', 'post']);

/**
 * Whether an own message may be the one of which this is the server's copy. Only the words tell: one that
 * was sent from another device at the same time may read the same.
 */
const isCopyOf = (copy: Message, { lacksMedia }: { lacksMedia: boolean }) => {
  const text = typeof copy.text === 'string' ? decodeEntities(copy.text) : null;
  const isMedia = copy.attachments?.some(({ type }) => SENT_KINDS.has(type));
  const holdsMore = isMedia || Object.keys(previewFacts(copy)).length > 0;
  return ({ from, text: written, attachments, follows = 0 }: Message) =>
    follows < copy.id &&
    from === copy.from &&
    written === text &&
    !!attachments?.length === (holdsMore || lacksMedia);
};

/** The first copy of a message may name none of its media yet: one that names them is looked for before. */
const findTwin = (find: (how: { lacksMedia: boolean }) => Message | undefined) =>
  find({ lacksMedia: false }) ?? find({ lacksMedia: true });

const findPending = (chat: ChatMessages, copy: Message) => {
  // What is on its way stands last.
  if (!chat.ids.length || chat.ids.at(-1)! > 0) return undefined;
  const sent = chat.ids
    .filter((id) => id < 0)
    .map((id) => chat.entities.get(id)!)
    .filter(({ pending, waitsFor }) => pending && !waitsFor);
  return findTwin((how) => sent.find(isCopyOf(copy, how)));
};

/** The server's copy in the row of the own message: it goes on showing this device's files. */
const inRowOf = (own: Message, copy: Message): Message => ({
  ...copy,
  clientId: own.clientId,
  mentions: copy.mentions?.length ? copy.mentions : own.mentions,
  attachments: mergeAttachments(copy, own),
});

const guessed = (own: Message, copy: Message): Message => ({
  ...inRowOf(own, copy),
  standsFor: { own, attachments: copy.attachments },
});

/** Another message had taken the row: both stand for themselves again. */
const undoGuess = (chat: ChatMessages, messageId: number): ChatMessages => {
  const { standsFor } = chat.entities.get(messageId) ?? {};
  if (!standsFor) return chat;
  const { own, attachments } = standsFor;
  const alone = { clientId: undefined, standsFor: undefined, attachments };
  return putMessage(
    updateMessage(chat, messageId, () => alone),
    own,
  );
};

/** Puts back an own message that waited for its answer when the app ended. Its copy may be here already. */
export const restoreOwn = (chat: ChatMessages, own: Message): ChatMessages => {
  const others = own.waitsFor
    ? []
    : chat.entities.values().filter((message) => message.id > 0 && !message.clientId);
  const copy = findTwin((how) => others.find((message) => isCopyOf(message, how)(own)));
  return putMessage(chat, copy ? guessed(own, copy) : own);
};

/** An own message keeps its row when the server's copy comes, and shows what the server still works on. */
const confirm = (chat: ChatMessages, copy: Message) => {
  const own = findPending(chat, copy);
  return own ? replace(chat, own.id, guessed(own, copy)) : chat;
};

/** After a lost connection, copies come in pages. */
const confirmAll = (chat: ChatMessages, page: readonly Message[]) =>
  page.reduce((next, copy) => (next.entities.has(copy.id) ? next : confirm(next, copy)), chat);

/** What stands alone above the first page would hide all that lies between. */
const withoutStragglers = (chat: ChatMessages, firstPage: readonly Message[]) => {
  const oldest = Math.min(...firstPage.map(({ id }) => id));
  return keepMessages(chat, (id) => id < 0 || id >= oldest);
};

export const mergePage = (held: ChatMessages, page: readonly Message[], hasMore: boolean) => {
  const isFirst = !held.loaded && hasMore && page.length > 0;
  const chat = confirmAll(isFirst ? withoutStragglers(held, page) : held, page);
  const entities = mergeRecords(chat, page);
  const freshIds = new Set(page.map(({ id }) => id).filter((id) => !chat.entities.has(id)));
  const fresh = [...freshIds].map((id) => entities.get(id)!);
  const ids = mergePageIds(chat.ids, fresh, entities);
  return changed(held, { entities, ids, hasMore, loaded: true, isRefused: false });
};

export const mergeSync = (held: ChatMessages, messages: readonly Message[]) => {
  const chat = confirmAll(held, messages);
  const entities = mergeRecords(chat, messages);
  const ids = sortedIds(entities);
  return changed(held, { ...chat, entities, ids: isEqual(ids, chat.ids) ? chat.ids : ids });
};

/** They have an event of their own, which follows, and which never tells of the user's. */
const reactionsOf = ({ reactions, reactionsOrder, userReaction, userReactions }: Message) =>
  reactions && { reactions, reactionsOrder, userReaction, userReactions };

export const receive = (chat: ChatMessages, message: Message): ChatMessages => {
  const known = chat.entities.get(message.id);
  if (!known) {
    const confirmed = confirm(chat, message);
    return confirmed === chat ? putMessage(chat, message) : confirmed;
  }
  // The event may come after a page or an answer that knew more.
  const next = mergeMessage(known, { ...message, ...reactionsOf(known) });
  return next.date === known.date ? putMessage(chat, next) : replace(chat, known.id, next);
};

/** Stays where it was written, while others go to the end. */
export const stepAside = (chat: ChatMessages, tempId: number) => {
  const own = chat.entities.get(tempId);
  return own?.waitsFor ? replace(chat, tempId, { ...own, waitsFor: 'uploads' }) : chat;
};

/** The first attempt to send it begins. */
export const depart = (chat: ChatMessages, tempId: number, media: Attachment[]) => {
  const own = chat.entities.get(tempId);
  if (!own?.waitsFor) return chat;
  const attachments = media.length ? applyEditedMedia(own.attachments, media) : own.attachments;
  return replace(chat, tempId, { ...own, attachments, waitsFor: undefined });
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
  held: ChatMessages,
  { tempId, clientId, id, order }: Receipt,
): ChatMessages => {
  const rowId = findByClientId(held, clientId);
  if (rowId === undefined) return held;
  if (rowId === id) return updateMessage(held, id, () => ({ standsFor: undefined }));
  // Messages of another device with the same words may have been taken for this one, or this for another.
  const chat = undoGuess(undoGuess(held, rowId), id);
  const own = chat.entities.get(tempId);
  if (!own) return chat;
  const copy = chat.entities.get(id);
  if (copy) {
    const settled = replace(chat, tempId, inRowOf(own, copy));
    const other = held.entities.get(id)?.standsFor?.own;
    // The other's copy may be the one that had been taken for this.
    return other ? restoreOwn(removeMessage(settled, other.id), other) : settled;
  }
  // A chat that has begun anew since it was sent may no longer reach back to it.
  const oldest = chat.ids.find((other) => other > 0) ?? 0;
  if (chat.loaded && chat.hasMore && id < oldest) return removeMessage(chat, tempId);
  const date = order ? Math.floor(order) : own.date;
  // Nobody has read it yet.
  const sent = { id, order, date, unread: 1, pending: false };
  return replace(chat, tempId, { ...own, ...sent });
};

/** Stays in sight, below what has come since it was written. */
export const fail = (held: ChatMessages, tempId: number) => {
  const isInItsRow = (id: number) => held.entities.get(id)?.standsFor?.own.id === tempId;
  const chat = undoGuess(held, held.ids.find(isInItsRow) ?? 0);
  const before = chat.entities.get(chat.ids[chat.ids.indexOf(tempId) - 1] ?? 0);
  return updateMessage(chat, tempId, ({ date }) => ({
    ...placeAfter(before, date),
    pending: false,
    waitsFor: undefined,
    failed: true,
  }));
};
