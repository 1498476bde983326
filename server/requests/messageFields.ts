import type { OutgoingMedia } from '@/media/uploads/types';
import type { TextEntityType } from '@/messages/types';
import type { StoryMediaItem } from '@/stories/types';

import {
  between,
  byType,
  exactly,
  filledText,
  id,
  listOf,
  matching,
  oneOf,
  optional,
  positive,
  record,
  trimmedText,
  uuid,
  where,
} from '../check';

export const LONGEST_TEXT = 4096;
const MOST_MEDIA = 10;
const LONGEST_SIDE = 16_384;

const offset = between(0, Infinity);

/** Lists are left out rather than sent empty. */
export const mentions = listOf(record({ userId: id, offset, length: between(1, Infinity) }), 1);

const entity = where(
  record({
    type: oneOf<TextEntityType>(
      'bold',
      'italic',
      'underline',
      'strikethrough',
      'code',
      'spoiler',
      'pre',
      'blockquote',
      'text_url',
    ),
    offset,
    // A quote may be empty.
    length: between(0, Infinity),
    url: optional(matching(/^https?:\/\//, 'a web address')),
  }),
  ({ type, url }) => (type === 'text_url') !== !!url && 'url belongs to a text_url, and only there',
);

const side = optional(between(1, LONGEST_SIDE));

const poster = optional(filledText);

const image = record({ type: exactly('image'), url: filledText, width: side, height: side });

const medium = byType<OutgoingMedia>({
  image,
  video: record({
    type: exactly('video'),
    videoId: id,
    width: side,
    height: side,
    posterPublicId: poster,
  }),
  audio: record({
    type: exactly('audio'),
    publicId: filledText,
    durationMs: positive,
    waveform: optional(listOf(between(0, 31), 1, 100)),
  }),
  videoNote: record({
    type: exactly('videoNote'),
    publicId: filledText,
    durationMs: positive,
    dimension: optional(positive),
    posterPublicId: poster,
  }),
});

const sizeFault = (sent: OutgoingMedia) =>
  (sent.type === 'image' || sent.type === 'video') &&
  !sent.width !== !sent.height &&
  'width comes with a height, and the other way round';

export const media = listOf(where(medium, sizeFault), 1, MOST_MEDIA);

const storyMedium = byType<StoryMediaItem>({
  image: where(image, sizeFault),
  video: record({ type: exactly('video'), videoId: id, posterPublicId: poster }),
});

export const storyMedia = listOf(storyMedium, 1, 1);

/** The first range that sticks out of the text. */
export const rangeFault = (
  content: string,
  lists: Record<string, { offset: number; length: number }[] | undefined>,
) =>
  Object.keys(lists).find((name) =>
    lists[name]?.some(({ offset, length }) => offset + length > content.length),
  );

const ADDRESSEES = ['toRoom', 'toChannel', 'externalResource', 'toBot', 'to'] as const;

export const outgoingMessage = where(
  record({
    toRoom: optional(id),
    toChannel: optional(id),
    externalResource: optional(id),
    toBot: optional(id),
    to: optional(id),
    text: trimmedText,
    localId: uuid,
    replyTo: optional(id),
    media: optional(media),
    forward: optional(listOf(id, 1)),
    postId: optional(id),
    mentions: optional(mentions),
    entities: optional(listOf(entity, 1)),
    noPreview: optional(exactly(true)),
    silent: optional(exactly(true)),
  }),
  (message) => {
    const addressees = ADDRESSEES.filter((field) => message[field]);
    if (addressees.length !== 1) return `to has ${addressees.length} addressees, not one`;
    if (!message.text && !message.media && !message.forward && !message.postId) {
      return 'text is empty, and there is nothing else';
    }
    if (message.text.length > LONGEST_TEXT && !message.externalResource) {
      return `text is longer than ${LONGEST_TEXT}`;
    }
    const { mentions, entities } = message;
    const outside = rangeFault(message.text, { mentions, entities });
    return outside && `${outside} reach beyond the text`;
  },
);

export type OutgoingMessage = ReturnType<typeof outgoingMessage>;
