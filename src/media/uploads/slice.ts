/*
 * Keeps the uploads of each media key in a list and moves an item through its statuses: queued,
 * uploading, then done or failed, with a retry leading back to queued. Changes to one item go
 * through `onItem` and removals by condition through `removeWhere`; Immer turns their writes into
 * a new state. Staged items and those that went with a message share one list, told apart by
 * `committedTo`.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

import type { UploadItem } from './types';

export interface UploadsState {
  /** By media key: a chat's key, or the one of `editMediaDraftKey`. In the order of picking. */
  byChat: Partial<Record<string, UploadItem[]>>;
}

type InChat<P = unknown> = PayloadAction<P & { chatKey: string }>;
type OfItem<P = unknown> = InChat<P & { clientKey: string }>;
/**
 * What an upload may bring back; which of these are set differs by kind.
 */
type Result = Pick<UploadItem, 'url' | 'videoId' | 'publicId' | 'dimension'>;

const initialState: UploadsState = { byChat: {} };

/** Late news about an item that the user has removed change nothing. */
const onItem =
  <P = unknown>(change: (item: UploadItem, payload: P & { clientKey: string }) => void) =>
  ({ byChat }: UploadsState, { payload }: OfItem<P>) => {
    const item = byChat[payload.chatKey]?.find(({ clientKey }) => clientKey === payload.clientKey);
    if (item) change(item, payload);
  };

const removeWhere = (
  { byChat }: UploadsState,
  chatKey: string,
  isGone: (item: UploadItem) => boolean,
) => {
  const items = byChat[chatKey];
  // Leaves before any write when nothing matches, so the state keeps its identity.
  if (!items?.some(isGone)) return;
  byChat[chatKey] = items.filter((item) => !isGone(item));
  // A key with no items is deleted, so an emptied chat looks the same as one that had no uploads.
  if (!byChat[chatKey].length) delete byChat[chatKey];
};

const slice = createSlice({
  name: 'uploads',
  initialState,
  reducers: {
    addItems({ byChat }, { payload: { chatKey, items } }: InChat<{ items: UploadItem[] }>) {
      // Appends, so items picked later come after those already there.
      byChat[chatKey] = [...(byChat[chatKey] ?? []), ...items];
    },

    /** `localId` is the `clientId` of the message that the items go with; without one they are staged again. */
    commitToMessage({ byChat }, { payload }: InChat<{ clientKeys: string[]; localId?: string }>) {
      for (const item of byChat[payload.chatKey] ?? []) {
        // Keys that are no longer in the list are skipped. An undefined `localId` clears the mark.
        if (payload.clientKeys.includes(item.clientKey)) item.committedTo = payload.localId;
      }
    },

    dropCommitted(state, { payload: { chatKey, localId } }: InChat<{ localId: string }>) {
      removeWhere(state, chatKey, (item) => item.committedTo === localId);
    },

    setPosterUri: onItem<{ posterUri: string }>((item, { posterUri }) => {
      item.posterUri = posterUri;
    }),

    setUploading: onItem((item) => {
      item.status = 'uploading';
      delete item.error;
    }),

    setProgress: onItem<{ progress: number }>((item, { progress }) => {
      // Progress that arrives before the start, or after a failure or the result, is dropped;
      // otherwise it could overwrite the 1 of a finished item.
      if (item.status === 'uploading') item.progress = progress;
    }),

    setDone: onItem<Result>((item, { url, videoId, publicId, dimension }) => {
      // Fields absent from the result are written as undefined, so nothing of an earlier result
      // stays.
      Object.assign(item, { status: 'done', progress: 1, url, videoId, publicId });
      // Handled apart from the others, since the item may have had a dimension from the start and
      // a result without one mustn't erase it.
      if (dimension !== undefined) item.dimension = dimension;
      delete item.error;
    }),

    setPoster: onItem<{ posterPublicId: string }>((item, { posterPublicId }) => {
      item.posterPublicId = posterPublicId;
    }),

    setFailed: onItem<{ error: string }>((item, { error }) => {
      // `progress` stays where it stopped until a retry resets it.
      item.status = 'failed';
      item.error = error;
    }),

    retryItem: onItem((item) => {
      // `posterPublicId` is kept, so a poster that has already gone up needn't be sent again.
      item.status = 'queued';
      item.progress = 0;
      delete item.error;
    }),

    clearChat({ byChat }, { payload: chatKey }: PayloadAction<string>) {
      // Takes committed items along with the staged ones.
      delete byChat[chatKey];
    },

    removeItem(state, { payload: { chatKey, clientKey } }: OfItem) {
      removeWhere(state, chatKey, (item) => item.clientKey === clientKey);
    },
  },
});

export const uploadsActions = slice.actions;
export const uploadsReducer = slice.reducer;
