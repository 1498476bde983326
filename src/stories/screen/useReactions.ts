import { useEffect, useState } from 'react';

import { keepTrying } from '@/lib/keepTrying';
import type { ReactionKey } from '@/messages/reactions/available';
import { getChatReactions, setChatReaction } from '@/messages/reactions/requests';
import type { ReactionSummary } from '@/messages/types';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

/** The reactions to the story on the screen. Those of earlier ones are kept for when it comes back. */
export const useReactions = (storyId: number | undefined) => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  const [known, setKnown] = useState<ReadonlyMap<number, ReactionSummary>>(new Map());
  const summary = storyId ? known.get(storyId) : undefined;
  const isMissing = storyId !== undefined && !summary;

  useEffect(() => {
    if (!isMissing || !isConnected) return;
    return keepTrying(async () => {
      const found = await dispatch(getChatReactions(storyId, 'external-resource'));
      if (found) setKnown((held) => (held.has(storyId) ? held : new Map(held).set(storyId, found)));
      return !!found;
    });
  }, [dispatch, storyId, isMissing, isConnected]);

  /** Null takes the user's own one back. */
  const react = async (reaction: string | null) => {
    if (!storyId) return;
    const set = setChatReaction(storyId, 'external-resource', reaction as ReactionKey | null);
    // Without an answer, the server may have taken it all the same.
    const now =
      (await dispatch(set)) ?? (await dispatch(getChatReactions(storyId, 'external-resource')));
    if (now) setKnown((held) => new Map(held).set(storyId, now));
  };
  return { summary, react };
};
