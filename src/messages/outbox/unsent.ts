/** Keeps on the device what waits to be sent, in case the app ends before. */
import {
  asFlag,
  asId,
  asListOf,
  asNumber,
  asOneOf,
  asOpenRecord,
  asRecord,
  asText,
  type Reader,
} from '@/lib/readers';
import { userRecords } from '@/lib/userStorage';
import type { LocalAsset } from '@/media/uploads/assets';
import type { UploadItem } from '@/media/uploads/types';
import { chatFields } from '@/store/chatKey';

import { asMessageFields } from '../readers';
import type { Message } from '../types';
import type { OutgoingMessage } from './payload';

/** One file of a message, and how far its upload is. */
interface UnsentUpload {
  item: UploadItem;
  asset: LocalAsset;
}

/** One part of a send. */
export interface Unsent extends OutgoingMessage {
  afterLocalId?: string;
  uploads?: UnsentUpload[];
  /** The server may have it already. */
  hasDeparted?: boolean;
  /** As it is shown. Its id tells its place among the others: the later, the lower. */
  message: Message;
}

const asKind = asOneOf('image', 'video', 'audio', 'videoNote');

const asUpload = asRecord({
  item: asOpenRecord(
    {
      clientKey: asText,
      kind: asKind,
      localUri: asText,
      status: asOneOf('queued', 'uploading', 'done', 'failed'),
    },
    'clientKey',
    'kind',
    'localUri',
    'status',
  ) as Reader<UploadItem>,
  asset: asOpenRecord(
    { uri: asText, kind: asKind, name: asText, mime: asText },
    'uri',
    'kind',
    'name',
    'mime',
  ) as Reader<LocalAsset>,
});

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
    uploads: asListOf(asUpload),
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
export const unsentRecord = (userId: number, first: Unsent) => {
  let unsent = first;
  return {
    keep(changes?: Partial<Unsent>) {
      unsent = { ...unsent, ...changes };
      records.keep(userId, unsent.localId, unsent);
    },
    departed() {
      if (!unsent.hasDeparted) this.keep({ hasDeparted: true });
    },
    drop: () => records.drop(userId, unsent.localId),
  };
};

/** Oldest first. */
export const readUnsent = async (userId: number) =>
  (await records.readAll(userId))
    .map(({ record }) => record)
    .sort((a, b) => b.message.id - a.message.id);
