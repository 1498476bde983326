import type { OutgoingMedia } from '@/media/uploads/types';
import type { ChatRef, ChatType } from '@/store/chatKey';

import type { MessagePart } from '../splitMessage';

/** One message as it goes to the server, now or at a set time, but for its media. */
export interface OutgoingMessage extends ChatRef, MessagePart {
  /** Random, and the same at every attempt: by it the server recognises a message that it has already. */
  localId: string;
  replyTo?: number;
  /** Ids of messages. */
  forward?: number[];
  postId?: number;
  noPreview?: boolean;
  silent?: boolean;
}

const ADDRESSEES = {
  user: 'to',
  group: 'toRoom',
  channel: 'toChannel',
  bot: 'toBot',
  'external-resource': 'externalResource',
} as const;

export const chatTarget = (
  chatId: number,
  chatType: ChatType,
): Partial<Record<(typeof ADDRESSEES)[ChatType], number>> => ({ [ADDRESSEES[chatType]]: chatId });

const filled = <T>(list?: T[]) => (list?.length ? list : undefined);

/** The socket leaves out what is undefined. */
export const buildMessagePayload = (message: OutgoingMessage, media: OutgoingMedia[]) => ({
  ...chatTarget(message.chatId, message.chatType),
  text: message.text,
  localId: message.localId,
  replyTo: message.replyTo,
  media: filled(media),
  forward: filled(message.forward),
  postId: message.postId,
  mentions: filled(message.mentions),
  entities: filled(message.entities),
  noPreview: message.noPreview || undefined,
  silent: message.silent || undefined,
});
