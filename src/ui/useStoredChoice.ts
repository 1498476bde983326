import { useCallback, useEffect, useRef, useState } from 'react';

import { cacheStorage } from '@/lib/storage';
import { warnBg } from '@/lib/warnBg';

interface StoredChoice<T extends string> {
  key: string;
  initial: T;
  isValid: (value: unknown) => value is T;
  /** Names the choice in warnings. */
  tag: string;
}

/** A choice that this device remembers. `choice` must be a constant, so that the setter stays the same. */
export function useStoredChoice<T extends string>(choice: StoredChoice<T>) {
  const [value, setValue] = useState(choice.initial);
  const isChosen = useRef(false);

  useEffect(() => {
    let mounted = true;
    cacheStorage.get(choice.key).then(
      (stored) => {
        // The user may have been quicker.
        if (mounted && !isChosen.current && choice.isValid(stored)) setValue(stored);
      },
      (error) => warnBg(`${choice.tag}.hydrate`, error),
    );
    return () => {
      mounted = false;
    };
  }, [choice]);

  const choose = useCallback(
    (next: T) => {
      isChosen.current = true;
      setValue(next);
      cacheStorage
        .set(choice.key, next)
        .catch((error: unknown) => warnBg(`${choice.tag}.persist`, error));
    },
    [choice],
  );

  return [value, choose] as const;
}
