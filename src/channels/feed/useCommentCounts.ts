import { useEffect, useRef } from 'react';

import { selectLoadedChat } from '@/messages/selectors';
import type { ChatKey } from '@/store/chatKey';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { loadPostCommentCounts } from '../comments';

/** The server takes no message of any length, and thousands of posts may be loaded. */
const MOST_AT_ONCE = 1000;

/** Asks once for each post that is loaded, since events tell of what changes; and again over a new connection. */
export const useCommentCounts = (key: ChatKey) => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  const { ids } = useAppSelector(selectLoadedChat(key));
  const asked = useRef(new Set<number>());

  useEffect(() => {
    const { current: known } = asked;
    if (!isConnected) return known.clear();
    const fresh = ids.filter((id) => id > 0 && !known.has(id));
    for (let start = 0; start < fresh.length; start += MOST_AT_ONCE) {
      const posts = fresh.slice(start, start + MOST_AT_ONCE);
      for (const id of posts) known.add(id);
      void dispatch(loadPostCommentCounts(posts));
    }
  }, [dispatch, isConnected, ids]);
};
