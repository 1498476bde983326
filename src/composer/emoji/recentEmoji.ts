/**
 * Keeps at most 24 recent emoji, moving one that is picked again to the front, and reads a stored
 * list, giving an empty one for broken JSON.
 */
const MAX_RECENTS = 24;

/** The newest first. */
export const addRecentEmoji = (recents: readonly string[], emoji: string): string[] =>
  [emoji, ...recents.filter((recent) => recent !== emoji)].slice(0, MAX_RECENTS);

export const parseRecentEmoji = (stored: string | null | undefined): string[] => {
  try {
    const list: unknown = JSON.parse(stored ?? '');
    if (!Array.isArray(list)) return [];
    return list.filter((emoji) => typeof emoji === 'string').slice(0, MAX_RECENTS);
  } catch {
    return [];
  }
};
