/** What happens in a conversation, and who hears of it. */
import type { Attachment } from '@/messages/types';

import type { Backend } from '../backend';
import type { Connection } from './connections';
import { pushMessage } from './pushes';
import { isMedia } from '../world/attachments';
import { unreadIn } from '../world/pages';
import { reactionCounts } from '../world/reactions';
import type { Chat, MessageEdit, NewMessage, StoredMessage } from '../world/records';
import { unreadSnapshot } from '../world/unread';
import { messageRecord, userRecord } from '../world/views';
import { refFor } from '../world/world';

/**
 * The message is written before anybody is told, so what goes out describes the stored record.
 * When the author isn't among the people, `users` is an empty object and the message goes out all
 * the same.
 */
export const sendMessage = (backend: Backend, chat: Chat, content: NewMessage): StoredMessage => {
  const { world, connections } = backend;
  const message = world.write(chat, content);
  const author = world.people.get(message.from);
  const users = author ? { [author.id]: userRecord(author) } : {};

  // One event per connection: both the reference to the chat and the record of the message are
  // made for the person who looks, while `users` is the same for everybody.
  for (const connection of connections.audienceOf(chat)) {
    const viewer = connection.person.id;
    connection.push({
      type: 'message',
      data: { ...refFor(chat, viewer), message: messageRecord(message, viewer), users },
    });
  }
  // The mark names the message only by its id, so it follows the event that brings the message
  // itself.
  tellMentioned(backend, message, message.mentioned);
  pushMessage(backend, message);
  if (chat.type === 'external-resource') tellCommentCount(backend, chat);
  return message;
};

export const editMessage = (backend: Backend, message: StoredMessage, edit: MessageEdit) => {
  // Held before the edit, because it is compared afterwards with the list the message has then.
  // That works only while the edit puts a new array in place instead of changing this one.
  const earlier = message.mentioned;
  backend.world.edit(message, edit);
  // Read after the edit, so that the event carries what is stored now. Attachments, preview and
  // keyboard come from the edit itself and are undefined where it leaves them out.
  const { id, text, updatedAt, mentions } = message;
  tell(backend, message.chat, 'messageWasEdited', {
    messageId: id,
    text,
    updatedAt,
    mentions,
    attachments: edit.attachments?.filter(isMedia),
    noPreview: edit.noPreview,
    inlineKeyboard: edit.inlineKeyboard,
  });
  // Only those newly named get a mark: with 2 and 3 named earlier and 3 and 4 now, 4 alone is
  // told.
  const named = message.mentioned.filter((member) => !earlier.includes(member));
  tellMentioned(backend, message, named);
};

/** Media that were still being prepared have their addresses now. */
export const resolveMedia = (
  { connections }: Backend,
  message: StoredMessage,
  attachments: Attachment[],
) => {
  // The stored message changes too, so that later readers of it get the same list as those who
  // hear the event.
  message.attachments = attachments;
  const data = { messageId: message.id, attachments };
  connections.tell(message.chat, { type: 'messageAttachmentHappened', data });
};

/** Channels have no mark for it. */
const tellMentioned = (backend: Backend, message: StoredMessage, members: number[]) => {
  if (message.chat.type === 'channel') return;
  tellUnread(backend, message, members, { unread: true, hasRef: true });
};

/** To those of the members who have not read the message. */
export const tellUnread = (
  { connections }: Backend,
  { chat, id, from }: StoredMessage,
  members: Iterable<number>,
  change: { unread: boolean; hasRef?: boolean },
) => {
  for (const member of members) {
    // `readUpTo` holds the id of the last message read, and somebody without an entry counts as 0,
    // having read nothing. With 12 stored, message 12 is skipped and 13 is told. This needs ids
    // that rise within a chat.
    if (member === from || (chat.readUpTo.get(member) ?? 0) >= id) continue;
    const messages = [{ ...refFor(chat, member), id, ...change }];
    connections.push(member, { type: 'unreadUpdate', data: { messages } });
  }
};

/** The counts only: a client knows its own reactions from its own request. */
export const tellReactions = ({ connections }: Backend, message: StoredMessage) => {
  const data = { messageId: message.id, ...reactionCounts(message) };
  connections.tell(message.chat, { type: 'messageWasReacted', data });
};

/** The authors see their second tick, the reader's other devices drop their count. */
export const readChat = (backend: Backend, chat: Chat, reader: number, device?: Connection) => {
  const { world, connections } = backend;
  // Has to be collected before the reader's position moves, since it decides both what is marked
  // and which authors are told.
  const read = unreadIn(chat, reader);
  if (!read.length) return;
  // Takes the last entry for the newest, so the unread messages must come in ascending order.
  chat.readUpTo.set(reader, read[read.length - 1].id);

  connections.push(reader, { type: 'readmark', data: read.map(({ id }) => id) }, device);
  const person = world.people.get(reader);
  if (chat.type === 'channel' && person) {
    // Channels count posts instead of listing them, which only a snapshot can set right.
    connections.push(reader, { type: 'unread', data: unreadSnapshot(world, person) }, device);
  }
  // One event for each author, with that author's messages only: if 5 and 7 are from one and 6
  // from another, the first gets [5, 7] and the second [6].
  for (const author of new Set(read.map(({ from }) => from))) {
    const seen = read.filter(({ from }) => from === author).map(({ id }) => id);
    connections.push(author, { type: 'readmark', data: seen });
  }
};

export const tellTyping = ({ connections }: Backend, chat: Chat, typist: number) => {
  for (const connection of connections.audienceOf(chat)) {
    const viewer = connection.person.id;
    // Typing goes only to connections that have this chat in one of their two sets. The typist is
    // left out by person, so their other devices hear nothing either.
    const wanted = connection.typingIn.has(chat.key) || connection.rooms.has(chat.key);
    if (viewer === typist || !wanted) continue;
    connection.push({ type: 'typing', userId: typist, ...refFor(chat, viewer) });
  }
};

export const tell = ({ connections }: Backend, chat: Chat, type: string, data: object) => {
  for (const connection of connections.audienceOf(chat)) {
    // `data` is spread last, so a field in it replaces one of the same name in the reference.
    connection.push({ type, data: { ...refFor(chat, connection.person.id), ...data } });
  }
};

export const tellCommentCount = ({ world, connections }: Backend, thread: Chat) => {
  // A thread has the id of the post it belongs to. The count goes to the audience of the post's
  // chat, not to that of the thread.
  const post = world.messages.get(thread.id);
  if (!post) return;
  const data = { postId: post.id, commentCount: thread.messages.length };
  for (const connection of connections.audienceOf(post.chat)) {
    connection.push({ type: 'channelCommentCount', data });
  }
};
