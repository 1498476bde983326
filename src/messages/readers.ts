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

import { doomed } from './doomed';
import type { Attachment, Message, TextEntityType } from './types';

const range = { offset: asCount, length: asCount };

const onlyHere: Reader<undefined> = () => undefined;

/** Image views and players skip blanks and control characters at the beginning. */
const LOCAL_ADDRESS = /^[\0-\x20]*(file|content|blob|data):/i;

/** Nobody else may have this device open its own files. */
const asAddress: Reader<string> = (value) => {
  const address = asText(value);
  return address !== undefined && LOCAL_ADDRESS.test(address) ? undefined : address;
};

/** A moment may come as a text; 0 stands for never. */
const asMoment: Reader<number> = (value) =>
  asNumber(typeof value === 'string' ? Number(value) : value) || undefined;

const asKeyboard = asListOf(asListOf(asRecord({ text: asText, callbackData: asText })));

const asInnerAttachments: Reader<Attachment[]> = (value) => asAttachments(value);

/** What forwards and shared posts hold besides media is checked when it is shown. */
const asAttachment = asOpenRecord(
  {
    type: asText,
    url: orNull(asAddress),
    localUri: onlyHere,
    localPosterUri: onlyHere,
    message: asOpenRecord({ attachments: asInnerAttachments, media: asInnerAttachments }),
    post: asOpenRecord({ attachments: asInnerAttachments }),
    id: asId,
    videoId: asId,
    imageUrl: asAddress,
    posterUrl: asAddress,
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
  imageUrl: orNull(asAddress),
  replyTo: asId,
  noPreview: asFlag,
  // An edit removes the buttons with whatever isn't a list.
  inlineKeyboard: (value) => asKeyboard(value) ?? [],
  reactions: asMapOf(asCount),
  userReaction: orNull(asText),
  userReactions: asListOf(asText),
  reactionsOrder: asListOf(asText),
  updatedAt: asMoment,
  deletedAt: asMoment,
  unread: eitherOf(asFlag, asNumber),
  system: asFlag,
  clientId: onlyHere,
  pending: onlyHere,
  waitsFor: onlyHere,
  follows: onlyHere,
  failed: onlyHere,
  standsFor: onlyHere,
});

export const asMessage: Reader<Message> = (value) => {
  const message = asMessageFields(value);
  if (!message?.id) return undefined;
  const { id, date = Math.floor(Date.now() / 1000) } = message;
  return { ...message, id, date };
};

/** What was deleted may still be listed, and what the user has deleted here may still be there. */
export const isThere = ({ id, deletedAt }: Message) => !deletedAt && !doomed.has(id);

export const asMessages: Reader<Message[]> = (list) => asListOf(asMessage)(list)?.filter(isThere);
