/*
 * Judges staged media by status: a draft is blocked by a failed item, an edit waits until every
 * item is done.
 */
import type { UploadItem } from './types';

export const draftSendState = (items: readonly UploadItem[]) => {
  const blocking = items.some(({ status }) => status === 'failed');
  return {
    canSendMedia: items.length > 0 && !blocking,
    blocking,
    done: items.filter(({ status }) => status === 'done').length,
  };
};

/**
 * True for an empty list.
 */
export const editMediaReady = (items: readonly UploadItem[]) =>
  items.every(({ status }) => status === 'done');
