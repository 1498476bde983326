/*
 * Turns the raw attachments of a message into quotes that a bubble can show, checking fields at
 * run time instead of relying on their declared types. `forwardQuotes` picks out the forward
 * records and builds one quote from each; a broken part becomes null, empty or absent, so that the
 * rest of the quote survives. `forwardAuthorIds` works on those same quotes, while `isBotAuthored`
 * stands apart and looks only at who wrote a message to whom.
 */
import { recordsOf } from '@/lib/readers';
import { isValidWaveform } from '@/voice/waveform';

import { decodeEntities } from './decodeEntities';
import type { Attachment, ForwardAttachment, Message } from './types';

/**
 * A video without a url carries a numeric id instead, so each kind holds something to find the
 * media by.
 */
export type ForwardMedia =
  | { type: 'image'; url: string; width?: number; height?: number }
  | { type: 'video'; url: string; imageUrl: string | null }
  | { type: 'video'; url: null; id: number; imageUrl: string | null };

interface ForwardAudio {
  type: 'audio';
  url: string;
  durationMs: number;
  waveform?: number[];
}

interface ForwardVideoNote {
  type: 'videoNote';
  url: string;
  durationMs: number;
  dimension?: number;
  posterUrl?: string;
}

/** A forwarded message as its bubble shows it. */
export interface ForwardQuote {
  userId: number | null;
  name: string | null;
  channel: { id: number; title: string | null } | null;
  text: string;
  media: ForwardMedia[];
  audio: ForwardAudio | null;
  videoNote: ForwardVideoNote | null;
}

const isNumber = (value: unknown): value is number => typeof value === 'number';
const isText = (value: unknown): value is string => typeof value === 'string';
/**
 * Numeric text fails too, since `Number.isFinite` does not convert its argument.
 */
const isLength = (value: unknown): value is number => Number.isFinite(value) && Number(value) > 0;

const toForwardMedia = (item: Attachment): ForwardMedia | null => {
  if (item.type === 'image') {
    const { url, width, height } = item;
    if (!isText(url)) return null;
    // The two sizes go in together or not at all: with 10 by 0 only the url is left, as spreading
    // `false` adds nothing.
    return { type: 'image', url, ...(isLength(width) && isLength(height) && { width, height }) };
  }
  if (item.type !== 'video') return null;
  const imageUrl = isText(item.imageUrl) ? item.imageUrl : null;
  if (isText(item.url)) return { type: 'video', url: item.url, imageUrl };
  // `videoId` wins when both are numbers. An id of 0 is accepted here, hence the comparison with
  // undefined below.
  const id = [item.videoId, item.id].find(isNumber);
  return id === undefined ? null : { type: 'video', url: null, id, imageUrl };
};

export const forwardMediaOf = (items: readonly Attachment[] | null | undefined): ForwardMedia[] =>
  recordsOf(items)
    .map(toForwardMedia)
    .filter((media) => media !== null);

/**
 * Takes the first recording with a url and a numeric duration and ignores later ones; an invalid
 * waveform is dropped, not the recording.
 */
const audioOf = (items: Attachment[]): ForwardAudio | null => {
  for (const item of items) {
    if (item.type !== 'audio' || !isText(item.url) || !isNumber(item.durationMs)) continue;
    const { url, durationMs, waveform } = item;
    return { type: 'audio', url, durationMs, ...(isValidWaveform(waveform) && { waveform }) };
  }
  return null;
};

const videoNoteOf = (items: Attachment[]): ForwardVideoNote | null => {
  for (const item of items) {
    if (item.type !== 'videoNote' || !isText(item.url) || !isNumber(item.durationMs)) continue;
    const { url, durationMs, dimension, posterUrl } = item;
    return {
      type: 'videoNote',
      url,
      durationMs,
      ...(isNumber(dimension) && { dimension }),
      ...(isText(posterUrl) && { posterUrl }),
    };
  }
  return null;
};

const quoteOf = ({ user, message, channel }: ForwardAttachment): ForwardQuote => {
  // An empty `attachments` array still counts, so `media` is read only when `attachments` is no
  // array at all.
  const items = recordsOf(
    Array.isArray(message?.attachments) ? message.attachments : message?.media,
  );
  return {
    userId: isNumber(user?.id) ? user.id : null,
    name: isText(user?.name) ? user.name : null,
    channel:
      isNumber(channel?.id) && channel.id > 0
        ? { id: channel.id, title: (isText(channel.title) && channel.title) || null }
        : null,
    text: decodeEntities(message?.text),
    media: forwardMediaOf(items),
    audio: audioOf(items),
    videoNote: videoNoteOf(items),
  };
};

export const forwardQuotes = (attachments: readonly Attachment[] | null | undefined) =>
  recordsOf(attachments)
    .filter((item) => item.type === 'forward')
    .map(quoteOf);

/** The people to load before the quotes can name them. */
export const forwardAuthorIds = (attachments: readonly Attachment[] | null | undefined) => {
  // A quote from a channel is shown under the channel, so its user is left out. A missing id
  // becomes 0, which the last filter removes.
  const authors = forwardQuotes(attachments)
    .filter((quote) => !quote.channel)
    .map((quote) => quote.userId ?? 0);
  return [...new Set(authors)].filter((id) => id > 0);
};

/** People and bots are numbered apart: a user may have the bot's id, but only the bot writes to a user. */
export const isBotAuthored = (message: Message, botId: number, myUserId: number | null) =>
  message.from === botId && (myUserId !== botId || message.to != null);
