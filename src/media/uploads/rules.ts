/** What follows from the staged media alone: where they are, whether they can go, and in which messages. */
import type { UploadItem } from './types';

/** Where new media for an edited message are staged; a chat's own are under its chat key. */
export const editMediaDraftKey = (messageId: number) => `edit:${messageId}`;

export const draftSendState = (items: readonly UploadItem[]) => {
  const blocking = items.some(({ status }) => status === 'failed');
  return {
    canSendMedia: items.length > 0 && !blocking,
    blocking,
    done: items.filter(({ status }) => status === 'done').length,
  };
};

export const editMediaReady = (items: readonly UploadItem[]) =>
  items.every(({ status }) => status === 'done');

const isBoxItem = ({ kind }: UploadItem) => kind === 'image' || kind === 'video';

/** The item's place among the photos and videos of its message, or -1. */
export const committedBoxIndex = (items: readonly UploadItem[], clientKey: string) => {
  const localId = items.find((item) => item.clientKey === clientKey)?.committedTo;
  return items
    .filter((item) => isBoxItem(item) && localId && item.committedTo === localId)
    .findIndex((item) => item.clientKey === clientKey);
};

const MOST_IN_A_MESSAGE = 10;

/** One message carries a limited number of media; the last group holds the rest. */
export const splitIntoMediaGroups = <T>(list: readonly T[], size = MOST_IN_A_MESSAGE): T[][] =>
  Array.from({ length: Math.ceil(list.length / size) }, (_, i) =>
    list.slice(i * size, (i + 1) * size),
  );

/** How much of an upload is done, as it is shown. */
export const percentOf = (progress: number) => Math.round(progress * 100);
