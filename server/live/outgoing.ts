/** What a client has written, on its way into a chat. */
import type { ChatRef } from '@/store/chatKey';

import type { Backend } from '../backend';
import { sendMessage } from './talk';
import { publishVideos } from './videos';
import type { OutgoingMessage } from '../requests/messageFields';
import { attachmentsOf } from '../world/attachments';
import { forwardsOf, postCard } from '../world/forwards';
import type { StoredMessage } from '../world/records';
import { memberStatus } from '../world/rights';

export const addresseeOf = (message: OutgoingMessage): ChatRef => {
  const { toRoom, toChannel, toBot, externalResource, to = 0 } = message;
  if (toRoom) return { chatId: toRoom, chatType: 'group' };
  if (toChannel) return { chatId: toChannel, chatType: 'channel' };
  if (toBot) return { chatId: toBot, chatType: 'bot' };
  if (externalResource) return { chatId: externalResource, chatType: 'external-resource' };
  return { chatId: to, chatType: 'user' };
};

/** The codes that say why the author may not write there; none when they may. */
export const writingFaults = ({ world }: Backend, author: number, chat: ChatRef) => {
  if (!world.openChat(author, chat)) return ['CHAT_NOT_FOUND'];
  const { canSendMessages, errors } = memberStatus(world, author, chat);
  return canSendMessages || errors.length ? errors : ['FORBIDDEN'];
};

/** Only after `writingFaults` found none. */
export const sendOutgoing = (
  backend: Backend,
  author: number,
  message: OutgoingMessage,
): StoredMessage => {
  const { world, companions } = backend;
  const chat = world.openChat(author, addresseeOf(message));
  if (!chat) throw new Error('Nobody may write to a chat that does not exist');
  const { text, replyTo, mentions, entities, noPreview, forward = [], postId } = message;
  const attachments = [
    ...attachmentsOf(backend.uploads, author, message.media),
    ...forwardsOf(world, author, forward),
    ...(postId ? [postCard(world, author, postId)] : []),
  ];
  if (chat.type === 'external-resource') world.join(chat, author);
  const sent = sendMessage(backend, chat, {
    from: author,
    text,
    replyTo,
    mentions,
    entities,
    noPreview,
    forward,
    postId,
    attachments: attachments.length ? attachments : undefined,
  });
  if (message.media) publishVideos(backend);
  companions.notice(backend, sent, text);
  return sent;
};
