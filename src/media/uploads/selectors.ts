import { lruMemoize } from '@reduxjs/toolkit';

import { createAppSelector } from '@/store/createAppSelector';
import type { RootState } from '@/store/types';

import type { UploadItem } from './types';

const NONE: UploadItem[] = [];
const NO_KEYS: string[] = [];

/** More than the pending messages that fit on a screen. */
const REMEMBERED_CELLS = 50;

const itemsUnder =
  (mediaKey = '') =>
  ({ uploads }: RootState) =>
    uploads.byChat[mediaKey] ?? NONE;

/** What is staged there and belongs to no message yet. */
export const selectChatUploads = (mediaKey?: string) =>
  createAppSelector([itemsUnder(mediaKey)], (items) => {
    const staged = items.filter(({ committedTo }) => !committedTo);
    if (!staged.length) return NONE;
    return staged.length === items.length ? items : staged;
  });

export const selectUploadItem = (mediaKey: string, clientKey: string) => (state: RootState) =>
  itemsUnder(mediaKey)(state).find((item) => item.clientKey === clientKey);

export const selectMessageUploads = (mediaKey: string, clientId?: string) =>
  createAppSelector([itemsUnder(mediaKey)], (items) => {
    const own = items.filter(({ committedTo }) => clientId && committedTo === clientId);
    return own.length ? own : NONE;
  });

/** Progress changes the uploads many times a second, but never this list: equal arguments share it. */
export const selectMediaCellClientKeys = lruMemoize(
  (mediaKey: string, clientId?: string) =>
    createAppSelector([selectMessageUploads(mediaKey, clientId)], (items) => {
      const cells = items.filter(({ kind }) => kind === 'image' || kind === 'video');
      return cells.length ? cells.map(({ clientKey }) => clientKey) : NO_KEYS;
    }),
  { maxSize: REMEMBERED_CELLS },
);
