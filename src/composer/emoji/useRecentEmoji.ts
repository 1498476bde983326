/*
 * Holds the recent emoji in component state and mirrors them in the device's cache storage. They
 * are loaded once after mounting, so the list is empty at first; each pick then updates the state
 * and writes the whole list back.
 */
import { useEffect, useState } from 'react';

import { asJsonOf, asListOf, asText } from '@/lib/readers';
import { cacheStorage } from '@/lib/storage';
import { warnBg } from '@/lib/warnBg';

const MAX_RECENTS = 24;

/** The newest first. */
export const addRecentEmoji = (recents: readonly string[], emoji: string): string[] =>
  [emoji, ...recents.filter((recent) => recent !== emoji)].slice(0, MAX_RECENTS);

export const parseRecentEmoji = (stored: string | null | undefined) =>
  (asJsonOf(asListOf(asText))(stored) ?? []).slice(0, MAX_RECENTS);

const KEY = 'emoji.recents';

/** The emoji used last on this device, and how to add one. */
export const useRecentEmoji = () => {
  const [recents, setRecents] = useState<readonly string[]>([]);

  useEffect(() => {
    // Keeps a read that ends after unmounting from setting state.
    let isShown = true;
    cacheStorage.get(KEY).then(
      (stored) => {
        if (isShown) setRecents(parseRecentEmoji(stored));
      },
      (error) => warnBg('emojiRecents.load', error),
    );
    return () => {
      isShown = false;
    };
  }, []);

  const remember = (emoji: string) => {
    const next = addRecentEmoji(recents, emoji);
    // Shown without waiting for the write; if that fails, the list stays as it is and only a
    // warning is logged.
    setRecents(next);
    cacheStorage
      .set(KEY, JSON.stringify(next))
      .catch((error: unknown) => warnBg('emojiRecents.save', error));
  };
  return [recents, remember] as const;
};
