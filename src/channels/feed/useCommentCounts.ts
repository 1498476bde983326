import { useEffect, useRef } from 'react';

import { selectLoadedChat } from '@/messages/selectors';
import type { ChatKey } from '@/store/chatKey';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { loadPostCommentCounts } from '../comments';

/** Asks once for each post that is loaded, since events tell of what changes; and again over a new connection. */
export const useCommentCounts = (key: ChatKey) => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  const { ids } = useAppSelector(selectLoadedChat(key));
  const asked = useRef<ReadonlySet<number>>(new Set());

  useEffect(() => {
    if (!isConnected) {
      asked.current = new Set();
      return;
    }
    const fresh = ids.filter((id) => id > 0 && !asked.current.has(id));
    asked.current = new Set(ids);
    if (fresh.length) void dispatch(loadPostCommentCounts(fresh));
  }, [dispatch, isConnected, ids]);
};
