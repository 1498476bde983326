import { useEffect, useState } from 'react';

interface Shown<T> {
  items: readonly T[];
  /** The items, with those that are leaving where they stood. */
  rows: readonly T[];
  leaving: ReadonlySet<T>;
}

const NOBODY: ReadonlySet<never> = new Set<never>();

const withLeaving = <T>(
  rows: readonly T[],
  items: readonly T[],
  keyOf: (item: T) => string,
  isSeen: (index: number) => boolean,
): Shown<T> => {
  const kept = new Set(items.map(keyOf));
  /** By the key of the item before them. */
  const gone = new Map<string, T[]>();
  let before = '';
  rows.forEach((row, index) => {
    const key = keyOf(row);
    if (kept.has(key)) before = key;
    else if (isSeen(index)) gone.set(before, [...(gone.get(before) ?? []), row]);
  });
  if (!gone.size) return { items, rows: items, leaving: NOBODY };
  const after = (key: string) => gone.get(key) ?? [];
  return {
    items,
    rows: [...after(''), ...items.flatMap((item) => [item, ...after(keyOf(item))])],
    leaving: new Set([...gone.values()].flat()),
  };
};

/**
 * What has been taken out of a list stays among the rest for a moment, so that it can be seen to go. A list
 * that is empty is so at once.
 */
export const useLeaving = <T>(
  items: readonly T[],
  keyOf: (item: T) => string,
  leaveMs: number,
  /** Of the rows as they were. */
  isSeen: (index: number) => boolean = () => true,
) => {
  const [shown, setShown] = useState<Shown<T>>({ items, rows: items, leaving: NOBODY });
  if (items !== shown.items) {
    const isShorter = items.length < shown.items.length || shown.leaving.size > 0;
    setShown(
      isShorter && items.length
        ? withLeaving(shown.rows, items, keyOf, isSeen)
        : { items, rows: items, leaving: NOBODY },
    );
  }
  const { rows, leaving } = shown;
  useEffect(() => {
    if (!leaving.size) return undefined;
    const end = () => setShown((now) => ({ ...now, rows: now.items, leaving: NOBODY }));
    const timer = setTimeout(end, leaveMs);
    return () => clearTimeout(timer);
  }, [leaving, leaveMs]);
  return { rows, leaving };
};
