import { previewLabel } from '@/chats/previewLabel';
import type { ChatPreview, MediaCounts } from '@/chats/types';
import { asIdText, orNull, recordsOf } from '@/lib/readers';

import type { Message } from './types';

/** What a message holds besides its text; a field is there only when it says something. */
type PreviewFacts = Pick<ChatPreview, 'media' | 'forward' | 'postId' | 'call'>;

/** The server writes these fields in several forms. */
type Source = {
  [Field in 'media' | 'imageUrl' | 'videoId' | 'forward' | 'postId' | 'attachments']?: unknown;
};

const COUNTED = ['image', 'video', 'audio', 'videoNote'] as const satisfies (keyof MediaCounts)[];

const isFilled = (value: unknown) => value != null && value !== '';

const isNotBlank = (value: unknown) => isFilled(typeof value === 'string' ? value.trim() : value);

export const previewMediaCounts = ({ media, imageUrl, videoId }: Source): MediaCounts | null => {
  const counts: MediaCounts = {};
  if (Array.isArray(media) && media.length) {
    for (const { type } of recordsOf<{ type?: unknown }>(media)) {
      const kind = COUNTED.find((counted) => counted === type);
      if (kind) counts[kind] = (counts[kind] ?? 0) + 1;
    }
  } else {
    if (isFilled(imageUrl)) counts.image = 1;
    if (isFilled(videoId)) counts.video = 1;
  }
  return Object.keys(counts).length ? counts : null;
};

const previewForwardCount = (forward: unknown) => {
  if (typeof forward === 'number') return 1;
  const parts = typeof forward === 'string' ? forward.split(',') : forward;
  return Array.isArray(parts) ? parts.filter(isNotBlank).length : 0;
};

const previewPostId = orNull(asIdText);

const previewCall = (attachments: unknown): ChatPreview['call'] | null => {
  const items = Array.isArray(attachments) ? attachments : [];
  const call = recordsOf<{ type?: unknown; media?: unknown }>(items).find(
    ({ type }) => type === 'call',
  );
  return call ? (call.media === 'video' ? 'video' : 'audio') : null;
};

export const previewFacts = (message: Source): PreviewFacts => {
  const media = previewMediaCounts(message);
  const forward = previewForwardCount(message.forward);
  const postId = previewPostId(message.postId);
  const call = previewCall(message.attachments);
  return {
    ...(media && { media }),
    ...(forward && { forward }),
    ...(postId && { postId }),
    ...(call && { call }),
  };
};

/** What the chat list keeps of a chat's last message. */
export const previewOf = (message: Message): ChatPreview => {
  const { id, date, from, text, clientId, attachments } = message;
  // The copy of an own message, which counts its media, may not have come yet.
  const media = message.media ?? (clientId ? attachments : undefined);
  const facts = previewFacts({ ...message, media });
  return { id, date, from, text, ...facts };
};

/** The text of a banner or a notification, entity-encoded as the server's texts are. */
export const notifyMessageText = (message: Source & { text?: unknown }) => {
  const { text } = message;
  return typeof text === 'string' && text !== ''
    ? text
    : previewLabel(previewFacts(message)) || null;
};
