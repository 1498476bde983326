import {
  between,
  exactly,
  flag,
  id,
  listOf,
  Malformed,
  oneOf,
  optional,
  positive,
  record,
  trimmedText,
} from '../check';
import { media, mentions, outgoingMessage, rangeFault } from './messageFields';
import { chatFields, chatType, refusal, sessionRequest, type Session } from './request';
import { schedule, scheduleDate } from './scheduled';
import { deleteMessage } from '../live/deletion';
import { addresseeOf, sendOutgoing, writingFaults } from '../live/outgoing';
import { editMessage, readChat } from '../live/talk';
import { publishVideos } from '../live/videos';
import { attachmentsOf, isMedia } from '../world/attachments';
import { mediaPage, type MediaCategory } from '../world/chatMedia';
import { historyPage, messagesAfter, removedBetween } from '../world/pages';
import type { StoredMessage } from '../world/records';
import { mayRead, memberStatus } from '../world/rights';
import { messageRecord } from '../world/views';
import { refFor } from '../world/world';

const HISTORY_PAGE = 50;
const MEDIA_PAGE = 30;
const SYNC_PAGE = 100;
const MOST_SYNCED_CHATS = 50;

/** Whoever runs a channel edits and deletes everybody's posts; a group's owner only deletes. */
const mayChange = (message: StoredMessage, { backend, person }: Session, deleting: boolean) => {
  const { chat, from } = message;
  if (from === person.id) return true;
  const isInCharge = memberStatus(
    backend.world,
    person.id,
    refFor(chat, person.id),
  ).canDeleteMessages;
  return isInCharge && (deleting || chat.type === 'channel');
};

export const messageRequests = {
  message: sessionRequest(
    { message: outgoingMessage, scheduleDate: optional(scheduleDate) },
    ({ message, scheduleDate }, { backend, person }) => {
      if (scheduleDate) return schedule(backend, person.id, message, scheduleDate);
      const { sent } = backend.world;
      const repeatKey = `${person.id}:${message.localId}`;
      const earlier = sent.get(repeatKey);
      if (earlier) return { status: true, ...earlier };

      const faults = writingFaults(backend, person.id, addresseeOf(message));
      if (faults.length) return refusal(...faults);
      const { id, order } = sendOutgoing(backend, person.id, message);
      sent.set(repeatKey, { id, order });
      return { status: true, id, order };
    },
  ),

  messageEdit: sessionRequest(
    {
      messageId: id,
      text: trimmedText,
      mentions: optional(mentions),
      media: optional(media),
      noPreview: optional(flag),
    },
    ({ messageId, text, mentions, media, noPreview }, session) => {
      const message = session.backend.world.messages.get(messageId);
      if (!message || !mayChange(message, session, false)) return refusal('FORBIDDEN');
      if (!text && !media && !message.media) throw new Malformed('text is empty');
      if (rangeFault(text, { mentions })) throw new Malformed('mentions reach beyond the text');
      const others = message.attachments?.filter((attachment) => !isMedia(attachment)) ?? [];
      const { backend, person } = session;
      const attachments = media && [...others, ...attachmentsOf(backend.uploads, person.id, media)];
      editMessage(backend, message, { text, mentions, attachments, noPreview });
      if (media) publishVideos(backend);
      return { status: true };
    },
  ),

  messageDelete: sessionRequest({ messageId: id }, ({ messageId }, session) => {
    const message = session.backend.world.messages.get(messageId);
    if (!message || !mayChange(message, session, true)) return refusal('FORBIDDEN');
    deleteMessage(session.backend, message);
    return { status: true };
  }),

  getChatHistory: sessionRequest(
    {
      ...chatFields,
      fromMessageId: between(0, Infinity),
      limit: exactly(HISTORY_PAGE),
      withoutDeleted: exactly(true),
      reactions: exactly(true),
    },
    ({ fromMessageId, limit, ...ref }, { backend: { world }, person }) => {
      const chat = world.findChat(person.id, ref);
      if (!chat) return [];
      if (!mayRead(world, person.id, { chat })) return refusal('FORBIDDEN');
      const page = historyPage(chat, person.id, fromMessageId, limit);
      return page.map((message) => messageRecord(message, person.id));
    },
  ),

  /** Its cursors are ids of messages, so that new ones shift no page. */
  getChatMedia: sessionRequest(
    {
      chatId: id,
      chatType: oneOf('user', 'group'),
      category: oneOf<MediaCategory>('media', 'voice', 'links'),
      fromOffset: between(0, Infinity),
      limit: exactly(MEDIA_PAGE),
    },
    ({ category, fromOffset, limit, ...ref }, { backend: { world }, person }) => {
      const chat = world.findChat(person.id, ref);
      if (!chat) return { items: [], nextCursor: null };
      if (!mayRead(world, person.id, { chat })) return refusal('FORBIDDEN');
      const { found, nextCursor } = mediaPage(chat, person.id, category, fromOffset, limit);
      return { items: found.map((message) => messageRecord(message, person.id)), nextCursor };
    },
  ),

  sync: sessionRequest(
    {
      chats: listOf(
        record({
          chatType,
          chatId: id,
          sinceOrder: positive,
        }),
        1,
        MOST_SYNCED_CHATS,
      ),
      limit: exactly(SYNC_PAGE),
    },
    ({ chats, limit }, { backend: { habits, world }, person }) =>
      chats.flatMap(({ sinceOrder, ...ref }) => {
        const chat = world.findChat(person.id, ref);
        if (habits.has('gaps') && !(chat && mayRead(world, person.id, { chat }))) return [];
        // A cursor from before a restart may point beyond everything that is known here.
        if (!chat || !mayRead(world, person.id, { chat }) || sinceOrder > chat.newestOrder) {
          return { ...ref, hasMore: false, resetRequired: true };
        }
        const { messages, hasMore } = messagesAfter(chat, person.id, sinceOrder, limit);
        const upTo = hasMore ? (messages.at(-1)?.order ?? 0) : Infinity;
        if (habits.has('deleted')) {
          messages.push(...removedBetween(chat, person.id, sinceOrder, upTo));
          messages.sort((a, b) => a.order - b.order);
        }
        const records = messages.map((message) => messageRecord(message, person.id));
        return { ...ref, messages: records, hasMore };
      }),
  ),

  readChat: sessionRequest(chatFields, (ref, { backend, connection, person }) => {
    const chat = backend.world.findChat(person.id, ref);
    if (chat?.members.has(person.id)) readChat(backend, chat, person.id, connection);
  }),
};
