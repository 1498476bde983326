import { useEffect, useLayoutEffect, useRef, type RefObject } from 'react';

import { rowKeyOf } from '@/bubble/onScreen/registry';
import type { Message } from '@/messages/types';
import type { InvertedListHandle } from '@/ui/list/InvertedList';

import { shouldReveal } from './reveal';

const LAYOUT_COMES_MS = 80;

/**
 * Takes the list to a message that has just come. `reveal` is to be called when the content changes its height:
 * from then on the new row has its own.
 */
export const useRevealOnInsert = (
  list: RefObject<InvertedListHandle | null>,
  { count, newest }: { count: number; newest: Message | undefined },
) => {
  const prevCount = useRef<number | null>(null);
  const prevNewest = useRef<string>(undefined);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const isDue = useRef(false);

  const newestKey = newest && rowKeyOf(newest);

  const reveal = () => {
    if (!isDue.current) return;
    isDue.current = false;
    list.current?.scrollToOffset(0, true);
  };

  // Before the list corrects its place for the new row, which may be higher than what counts as near.
  useLayoutEffect(() => {
    const scrollOffset = list.current?.offset ?? 0;
    const isNew = newestKey !== prevNewest.current;
    const newestIsOwnPendingSend = isNew && !!newest?.pending && newest.id < 0;
    const observation = { count, newestIsOwnPendingSend, scrollOffset };
    const isWanted = shouldReveal(prevCount.current, observation);
    prevCount.current = count;
    prevNewest.current = newestKey;
    if (!isWanted) return;
    isDue.current = true;
    clearTimeout(timer.current);
    timer.current = setTimeout(reveal, LAYOUT_COMES_MS);
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [count, newestKey]);
  useEffect(() => () => clearTimeout(timer.current), []);

  return { reveal, isDue };
};
