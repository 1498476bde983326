/** Take messages as the server sends them: a field of the wrong type counts as absent. */
import {
  asCount,
  asFlag,
  asId,
  asListOf,
  asMapOf,
  asNumber,
  asOneOf,
  asOpenRecord,
  asRecord,
  asText,
  asTime,
  eitherOf,
  orNull,
  type Reader,
} from '@/lib/readers';

import type { Attachment, Message, TextEntityType } from './types';

const range = { offset: asCount, length: asCount };

/** Forwards and shared posts hold records of their own, which are checked when they are shown. */
const asAttachment = asOpenRecord(
  {
    type: asText,
    url: orNull(asText),
    id: asId,
    videoId: asId,
    imageUrl: asText,
    posterUrl: asText,
    width: asNumber,
    height: asNumber,
    dimension: asNumber,
    durationMs: asNumber,
    waveform: asListOf(asNumber),
    media: asOneOf('audio', 'video'),
    outcome: asText,
  },
  'type',
) as Reader<Attachment>;

export const asAttachments = asListOf(asAttachment);

const asEntity = asOpenRecord(
  { type: asText as Reader<TextEntityType>, url: asText, ...range },
  'type',
  'offset',
  'length',
);

const onlyHere: Reader<undefined> = () => undefined;

/** Of a message, or of what changes in one. What only previews show comes in many forms and stays as it is. */
export const asMessageFields = asOpenRecord({
  id: asId,
  from: orNull(asNumber),
  to: asId,
  date: asTime,
  order: asNumber,
  text: asText,
  entities: asListOf(asEntity),
  mentions: asListOf(asRecord({ userId: asId, ...range })),
  links: asListOf(asRecord({ url: asText, ...range })),
  attachments: asAttachments,
  imageUrl: orNull(asText),
  replyTo: asId,
  noPreview: asFlag,
  inlineKeyboard: asListOf(asListOf(asRecord({ text: asText, callbackData: asText }))),
  reactions: asMapOf(asCount),
  userReaction: orNull(asText),
  userReactions: asListOf(asText),
  reactionsOrder: asListOf(asText),
  updatedAt: eitherOf(asNumber, asText),
  deletedAt: asNumber,
  unread: eitherOf(asFlag, asNumber),
  system: asFlag,
  clientId: onlyHere,
  pending: onlyHere,
  waitsFor: onlyHere,
  follows: onlyHere,
  failed: onlyHere,
});

export const asMessage: Reader<Message> = (value) => {
  const message = asMessageFields(value);
  if (!message?.id) return undefined;
  const { id, date = Math.floor(Date.now() / 1000) } = message;
  return { ...message, id, date };
};
