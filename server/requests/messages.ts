import type { ChatRef } from '@/store/chatKey';

import { deleteMessage, editMessage, readChat, sendMessage } from '../live/talk';
import { forwardsOf, postCard } from '../world/forwards';
import { isMedia } from '../world/media';
import { historyPage, messagesAfter } from '../world/pages';
import type { StoredMessage } from '../world/records';
import { mayRead, memberStatus } from '../world/rights';
import { messageRecord } from '../world/views';
import { refFor } from '../world/world';
import {
  between,
  exactly,
  flag,
  id,
  listOf,
  Malformed,
  optional,
  positive,
  record,
  text,
} from './check';
import { media, mentions, outgoingMessage, rangeFault } from './messageFields';
import { chatFields, chatType, refusal, sessionRequest, type Session } from './request';

const HISTORY_PAGE = 50;
const SYNC_PAGE = 100;
const MOST_SYNCED_CHATS = 50;

type Outgoing = ReturnType<typeof outgoingMessage>;

const addresseeOf = ({ toRoom, toChannel, toBot, externalResource, to = 0 }: Outgoing): ChatRef => {
  if (toRoom) return { chatId: toRoom, chatType: 'group' };
  if (toChannel) return { chatId: toChannel, chatType: 'channel' };
  if (toBot) return { chatId: toBot, chatType: 'bot' };
  if (externalResource) return { chatId: externalResource, chatType: 'external-resource' };
  return { chatId: to, chatType: 'user' };
};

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
  message: sessionRequest({ message: outgoingMessage }, ({ message }, { backend, person }) => {
    const { world } = backend;
    const repeatKey = `${person.id}:${message.localId}`;
    const earlier = world.sent.get(repeatKey);
    if (earlier) return { status: true, ...earlier };

    const ref = addresseeOf(message);
    const chat = world.openChat(person.id, ref);
    if (!chat) return refusal('CHAT_NOT_FOUND');
    if (!memberStatus(world, person.id, ref).canSendMessages) return refusal('FORBIDDEN');
    if (chat.type === 'external-resource') world.join(chat, person.id);

    const { text, replyTo, mentions, entities, noPreview, forward = [], postId } = message;
    const attachments = [
      ...(message.media ?? []),
      ...forwardsOf(world, person.id, forward),
      ...(postId ? [postCard(world, postId)] : []),
    ];
    const sent = sendMessage(backend, chat, {
      from: person.id,
      text,
      replyTo,
      mentions,
      entities,
      noPreview,
      forward,
      postId,
      attachments: attachments.length ? attachments : undefined,
    });
    const { id, order } = sent;
    world.sent.set(repeatKey, { id, order });
    backend.companions.notice(backend, sent, text);
    return { status: true, id, order };
  }),

  messageEdit: sessionRequest(
    {
      messageId: id,
      text,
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
      const attachments = media && [...others, ...media];
      editMessage(session.backend, message, { text, mentions, attachments, noPreview });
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
      if (!mayRead(person.id, { chat })) return refusal('FORBIDDEN');
      const page = historyPage(chat, person.id, fromMessageId, limit);
      return page.map((message) => messageRecord(message, person.id));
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
    ({ chats, limit }, { backend: { world }, person }) =>
      chats.map(({ sinceOrder, ...ref }) => {
        const chat = world.findChat(person.id, ref);
        // A cursor from before a restart may point beyond everything that is known here.
        if (!chat || !mayRead(person.id, { chat }) || sinceOrder > chat.newestOrder) {
          return { ...ref, hasMore: false, resetRequired: true };
        }
        const { messages, hasMore } = messagesAfter(chat, person.id, sinceOrder, limit);
        const records = messages.map((message) => messageRecord(message, person.id));
        return { ...ref, messages: records, hasMore };
      }),
  ),

  readChat: sessionRequest(chatFields, (ref, { backend, connection, person }) => {
    const chat = backend.world.findChat(person.id, ref);
    if (chat?.members.has(person.id)) readChat(backend, chat, person.id, connection);
  }),

  getScheduledMessages: sessionRequest(
    { chatId: optional(id), chatType: optional(chatType) },
    () => ({ status: true, items: [] }),
  ),
};
