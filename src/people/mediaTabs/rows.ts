import type { ReactElement } from 'react';

import { isRenderable, type MediaItem } from '@/media/mediaItem';
import { audioAttachment, mediaAttachments } from '@/messages/attachments';
import type { Message } from '@/messages/types';
import type { HeaderList } from '@/people/photoHeader/PullPhotoHeader';

import { messageLinkUrl } from './messageLink';

/** Tabs with quite different rows take turns in the one list of a profile. */
export interface MediaRow {
  /** By its place: what the server sends once more after a new message still has a key of its own. */
  key: string;
  element: ReactElement;
}

export type MediaList = HeaderList<MediaRow>;

export const mediaRows = (items: MediaRow[]) => ({ items, keyOf, renderRow });
const keyOf = ({ key }: MediaRow) => key;
const renderRow = ({ element }: MediaRow) => element;

const COLUMNS = 3;
export const GAP = 2;

export const cellSize = (width: number) => Math.floor((width - GAP * (COLUMNS - 1)) / COLUMNS);

/** Rows of known heights are placed without being measured. */
export const placeInGrid = (width: number) => {
  const length = cellSize(width) + GAP;
  return (row: number) => ({ offset: row * length, length });
};

/** `first` is the place of a row's first cell among all. */
export const inThrees = <T>(cells: readonly T[]) =>
  Array.from({ length: Math.ceil(cells.length / COLUMNS) }, (_, row) => {
    const first = row * COLUMNS;
    return { first, cells: cells.slice(first, first + COLUMNS) };
  });

/** Photos and videos, those of albums one by one. */
export const picturesOf = (messages: readonly Message[]): MediaItem[] =>
  messages.flatMap(mediaAttachments).filter(isRenderable);

export const voicesOf = (messages: readonly Message[]) =>
  messages.flatMap((message) => {
    const audio = audioAttachment(message);
    return audio ? { message, audio } : [];
  });

export const linksOf = (messages: readonly Message[]) =>
  messages.flatMap((message) => {
    const url = messageLinkUrl(message);
    return url ? { message, url } : [];
  });
