import { recordsOf } from '@/lib/readers';
import { normalizeImageUri } from '@/ui/format/imageUri';
import { isValidWaveform } from '@/voice/waveform';

import type {
  Attachment,
  AudioAttachment,
  BoxMedia,
  CallAttachment,
  Message,
  VideoNoteAttachment,
} from './types';

type Attachments = readonly Attachment[] | null | undefined;

/** Photos and videos, which a bubble lays out together. */
const isBoxMedia = (attachment: Attachment): attachment is BoxMedia =>
  attachment.type === 'image' || attachment.type === 'video';

export const mediaAttachments = (message: Message): BoxMedia[] => {
  const media = recordsOf(message.attachments).filter(isBoxMedia);
  if (media.length || !message.imageUrl || typeof message.imageUrl !== 'string') return media;
  return [{ type: 'image', url: message.imageUrl }];
};

export const mediaCellThumb = (media: {
  type: string;
  url: string | null;
  imageUrl?: string | null;
}) => normalizeImageUri(media.type === 'video' ? media.imageUrl || media.url : media.url);

export const audioAttachment = (message: Message): AudioAttachment | null => {
  const audio = recordsOf(message.attachments).find((item) => item.type === 'audio');
  if (!audio) return null;
  if (audio.waveform === undefined || isValidWaveform(audio.waveform)) return audio;
  const { waveform: _, ...rest } = audio;
  return rest;
};

export const videoNoteAttachment = (message: Message): VideoNoteAttachment | null =>
  recordsOf(message.attachments).find((item) => item.type === 'videoNote') ?? null;

export const callAttachment = (message: Message): CallAttachment | null =>
  recordsOf(message.attachments).find((item) => item.type === 'call') ?? null;

/** What an edit can replace; forwards, shared posts and call lines stay with their message. */
const isEditableMedia = ({ type }: Attachment) =>
  type === 'image' || type === 'video' || type === 'audio' || type === 'videoNote';

/** Two versions of a message match their photos and videos by the place among themselves. */
const changeBoxMedia = (
  attachments: Attachments,
  change: (media: BoxMedia, index: number) => BoxMedia | null,
): Attachment[] => {
  let index = 0;
  return recordsOf(attachments)
    .map((item) => (isBoxMedia(item) ? change(item, index++) : item))
    .filter((item) => item !== null);
};

const urlOf = (item: Attachment) => ('url' in item ? item.url : null);
/** The server has two names for it. */
export const videoIdOf = ({ id, videoId }: { type: string; id?: number; videoId?: number }) =>
  id || videoId;

/** Told from what the server says of both. */
const isSameMedia = (item: Attachment, old: Attachment) => {
  const [id, oldId] = [videoIdOf(item), videoIdOf(old)];
  if (id && oldId) return id === oldId;
  return urlOf(item) === urlOf(old) || (old.type === 'video' && !old.url);
};

/** The server's word on a photo or video, shown from this device's own file and in the same size. */
const withOwnFile = (item: Attachment, old: Attachment): Attachment => {
  if (!urlOf(item) && urlOf(old)) return old;
  if (!isBoxMedia(item) || !isBoxMedia(old)) return item;
  const { localUri, width, height } = old;
  const isSized = localUri && width && height;
  const own = { ...(localUri && { localUri }), ...(isSized && { width, height }) };
  if (item.type !== 'video' || old.type !== 'video') return { ...item, ...own };
  const { localPosterUri } = old;
  const imageUrl = item.imageUrl || old.imageUrl;
  return {
    ...item,
    ...own,
    ...(localPosterUri && { localPosterUri }),
    ...(imageUrl && { imageUrl }),
  };
};

/** Photos and videos share their places. */
const familyOf = (item: Attachment) => (isBoxMedia(item) ? 'box' : item.type);

/**
 * What this device has of a message's media stays when the server names them. Two versions of a message
 * match their media by place, and after an edit only where they are the same.
 */
export const carryShown = (
  next: Attachment[],
  previous: Attachments,
  { mayDiffer = false } = {},
): Attachment[] => {
  const left = recordsOf(previous);
  if (!left.length) return next;
  return recordsOf(next).map((item) => {
    const at = left.findIndex((old) => familyOf(old) === familyOf(item));
    const [old] = at < 0 ? [] : left.splice(at, 1);
    if (old?.type !== item.type || (mayDiffer && !isSameMedia(item, old))) return item;
    return withOwnFile(item, old);
  });
};

type Version = Pick<Message, 'attachments' | 'updatedAt'>;

/** The attachments of a message of which another copy comes. The first ones may come before its media. */
export const mergeAttachments = (next: Version, { attachments, updatedAt }: Version) => {
  const mayDiffer = (next.updatedAt || 0) !== (updatedAt || 0);
  const named = next.attachments ?? [];
  if (!named.length && (!mayDiffer || !attachments)) return attachments;
  return carryShown(named, attachments, { mayDiffer });
};

export const applyEditedMedia = (attachments: Attachments, edited: Attachments): Attachment[] => [
  ...recordsOf(attachments).filter((item) => !isEditableMedia(item)),
  ...carryShown(recordsOf(edited), attachments, { mayDiffer: true }),
];

export const withoutBoxMedia = (attachments: Attachments, mediaIndex: number) =>
  changeBoxMedia(attachments, (media, index) => (index === mediaIndex ? null : media));

export const withVideoPoster = (
  attachments: Attachments,
  mediaIndex: number,
  localPosterUri: string,
) =>
  changeBoxMedia(attachments, (media, index) =>
    index === mediaIndex && media.type === 'video' ? { ...media, localPosterUri } : media,
  );
