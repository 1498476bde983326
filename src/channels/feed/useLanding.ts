import { useEffect, useRef, useState, type RefObject } from 'react';

import { rowKeyOf } from '@/bubble/onScreen/registry';
import type { MessageListHandle } from '@/bubble/types';
import { selectLoadedChat } from '@/messages/selectors';
import type { ChatKey } from '@/store/chatKey';
import { useAppStore } from '@/store/hooks';
import { useStableFunctions } from '@/ui/useStableFunctions';

const EVERY_MS = 250;
const TRIES = 16;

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

  const stay = () => clearInterval(timer.current);
  const jumpUntil = (postId: number, isDone: (rowKey: string) => boolean) => {
    stay();
    let tries = 0;
    const look = () => {
      const post = selectLoadedChat(key)(getState()).entities.get(postId);
      // The list may be about to draw what has just been loaded.
      const hasJumped = list.current?.jumpTo(postId, false);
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
    },
    endHighlight: () => highlight(null),
  });
  return { wantedId, highlightedId, ...functions };
};

export type Landing = ReturnType<typeof useLanding>;
