/** Keeps on the device what waits to be sent, in case the app ends before. */
import { asFlag, asId, asListOf, asNumber, asOpenRecord, asText, type Reader } from '@/lib/readers';
import { userRecords } from '@/lib/userStorage';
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

const asFields = asOpenRecord(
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

const asUnsent: Reader<Unsent> = (value) => {
  const unsent = asFields(value);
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
};

const records = userRecords('unsentMessage', asUnsent);

/** The stored side of one message. */
export const unsentRecord = (userId: number, unsent: Unsent) => {
  const { localId } = unsent;
  return {
    keep: () => records.keep(userId, localId, unsent),
    departed() {
      if (!unsent.hasDeparted) records.keep(userId, localId, { ...unsent, hasDeparted: true });
    },
    drop: () => records.drop(userId, localId),
  };
};

/** Oldest first. */
export const readUnsent = async (userId: number) =>
  (await records.readAll(userId))
    .map(({ record }) => record)
    .sort((a, b) => b.message.id - a.message.id);
