import { useEffect, useRef, useState, type RefObject } from 'react';

import { rowKeyOf } from '@/bubble/onScreen/registry';
import type { MessageListHandle } from '@/bubble/types';
import { selectLoadedChat } from '@/messages/selectors';
import type { ChatKey } from '@/store/chatKey';
import { useAppStore } from '@/store/hooks';
import { useStableFunctions } from '@/ui/useStableFunctions';

const EVERY_MS = 250;
const TRIES = 16;

export interface ReadersPlace {
  postId: number;
  /** Below the middle of the list. */
  distance: number;
}

/** The post to look for: first that of the link through which the feed was opened. */
const useWanted = (anchorPostId: number | null = null) => {
  const [anchor, setAnchor] = useState(anchorPostId);
  const [wantedId, want] = useState(anchorPostId);
  if (anchor !== anchorPostId) {
    setAnchor(anchorPostId);
    want(anchorPostId);
  }
  return [wantedId, want] as const;
};

/**
 * Brings the reader to a post, which may have to be looked for, and lights it up there, unless they scroll away
 * meanwhile.
 */
export const useLanding = (
  key: ChatKey,
  list: RefObject<MessageListHandle | null>,
  anchorPostId?: number,
) => {
  const { getState } = useAppStore();
  const [wantedId, want] = useWanted(anchorPostId);
  const [highlightedId, highlight] = useState<number | null>(null);
  const timer = useRef<ReturnType<typeof setInterval>>(undefined);
  const prominent = useRef<readonly string[]>([]);
  /** The post whose comments were opened last, until the list is scrolled. */
  const discussed = useRef<number | null>(null);

  const stay = () => clearInterval(timer.current);
  const jumpUntil = (postId: number, isDone: (rowKey: string) => boolean, distance?: number) => {
    stay();
    let tries = 0;
    const look = () => {
      const post = selectLoadedChat(key)(getState()).entities.get(postId);
      // The list may be about to draw what has just been loaded.
      const hasJumped = list.current?.jumpTo(postId, false, distance);
      if (!post || (hasJumped && isDone(rowKeyOf(post))) || tries++ === TRIES) stay();
    };
    timer.current = setInterval(look, EVERY_MS);
    look();
  };
  useEffect(() => () => clearInterval(timer.current), []);

  const functions = useStableFunctions({
    land(postId: number) {
      want(null);
      jumpUntil(postId, (rowKey) => {
        const isSeen = prominent.current.includes(rowKey);
        if (isSeen) highlight(postId);
        return isSeen;
      });
    },
    /** To where the reader was; the list has to know its own height for that. */
    comeBack({ postId, distance }: ReadersPlace) {
      jumpUntil(postId, () => prominent.current.length > 0, distance);
    },
    /** For the pinned post, which may be older than what is loaded. */
    goTo(postId: number) {
      stay();
      want(list.current?.jumpTo(postId) ? null : postId);
    },
    /** For a finger that scrolls, and when the wanted post can't be found. */
    stop() {
      stay();
      want(null);
    },
    setProminent(rowKeys: readonly string[]) {
      prominent.current = rowKeys;
      discussed.current = null;
    },
    endHighlight: () => highlight(null),
    noteDiscussed(postId: number) {
      discussed.current = postId;
    },
    /** What is being read; null at the newest end, where the feed opens anyway. */
    place(): ReadersPlace | null {
      const { ids, entities } = selectLoadedChat(key)(getState());
      const seen = ids.filter((id) => prominent.current.includes(rowKeyOf(entities.get(id)!)));
      const isAtNewest = seen.at(-1) === ids.at(-1);
      const postId = discussed.current ?? (isAtNewest ? null : seen[seen.length >> 1]);
      return postId ? { postId, distance: list.current?.distanceFromMiddle(postId) ?? 0 } : null;
    },
  });
  return { wantedId, highlightedId, ...functions };
};

export type Landing = ReturnType<typeof useLanding>;
