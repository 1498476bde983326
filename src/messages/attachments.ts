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
export const isBoxMedia = (attachment: Attachment): attachment is BoxMedia =>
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

export const applyEditedMedia = (attachments: Attachments, edited: Attachments): Attachment[] => [
  ...recordsOf(attachments).filter((item) => !isEditableMedia(item)),
  ...recordsOf(edited),
];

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

/** The server has no poster for a video that it still works on, but the sender's device has. */
export const carryVideoPosters = (next: Attachment[], previous: Attachments): Attachment[] => {
  const before = recordsOf(previous).filter(isBoxMedia);
  if (!before.length) return next;
  return changeBoxMedia(next, (media, index) => {
    const old = before[index];
    if (media.type !== 'video' || media.imageUrl || old?.type !== 'video' || !old.imageUrl) {
      return media;
    }
    return { ...media, imageUrl: old.imageUrl };
  });
};

const urlOf = (item: Attachment) => ('url' in item ? item.url : null);

/** What the server still works on stays as it was shown. */
export const carryShown = (next: Attachment[], previous: Attachment[] = []) =>
  carryVideoPosters(next, previous).map((item, i) => {
    const old = previous.at(i);
    const isShown = old?.type === item.type && urlOf(old);
    return isShown && !urlOf(item) ? old : item;
  });

/** The same for the first copies of a message, which may come before its media. */
export const carryMedia = (next: Attachment[] | undefined, previous: Attachment[] = []) => {
  if (!next?.length) return previous.length ? previous : next;
  return carryShown(next, previous);
};

export const withoutBoxMedia = (attachments: Attachments, mediaIndex: number) =>
  changeBoxMedia(attachments, (media, index) => (index === mediaIndex ? null : media));

export const withVideoPoster = (attachments: Attachments, mediaIndex: number, imageUrl: string) =>
  changeBoxMedia(attachments, (media, index) =>
    index === mediaIndex && media.type === 'video' ? { ...media, imageUrl } : media,
  );
