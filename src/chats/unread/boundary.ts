import type { ChatKey } from '@/store/chatKey';

/** The first unread message of an opened chat, null when it isn't loaded or nothing is unread. */
export const boundaryFromIds = (
  unreadIds: readonly number[] | undefined,
  loadedIds: readonly number[],
) => {
  const loaded = new Set(loadedIds);
  const shown = (unreadIds ?? []).filter((id) => loaded.has(id));
  return shown.length ? shown.reduce((lowest, id) => Math.min(lowest, id)) : null;
};

/** The same for a channel, of which only the number of unread posts is known. The newest come first. */
export const boundaryFromCount = (postIds: readonly number[], count: number | undefined) =>
  count && count > 0 ? (postIds[Math.min(count, postIds.length) - 1] ?? null) : null;

/** A screen asks for a boundary once for each chat that it opens. */
export const mayPinBoundary = (pinnedLast: ChatKey | null, opened: ChatKey, ready: boolean) =>
  ready && opened !== pinnedLast;

/** The oldest unread mention that is loaded. */
export const pickMentionTarget = (mentionIds: readonly number[], loadedIds: readonly number[]) => {
  const id = boundaryFromIds(mentionIds, loadedIds);
  return id === null ? null : { id };
};
