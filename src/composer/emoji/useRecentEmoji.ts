import { useEffect, useState } from 'react';

import { cacheStorage } from '@/lib/storage';
import { warnBg } from '@/lib/warnBg';

import { addRecentEmoji, parseRecentEmoji } from './recentEmoji';

const KEY = 'emoji.recents';

/** The emoji used last on this device, and how to add one. */
export const useRecentEmoji = () => {
  const [recents, setRecents] = useState<readonly string[]>([]);

  useEffect(() => {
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
    setRecents(next);
    cacheStorage
      .set(KEY, JSON.stringify(next))
      .catch((error: unknown) => warnBg('emojiRecents.save', error));
  };
  return [recents, remember] as const;
};
