import { useEffect, useRef } from 'react';

import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { refreshGroupUsers } from './memberPages';

const NOBODY: readonly number[] = [];

/** The members loaded so far, brought up to date with each connection; `open` loads them the first time. */
export const useGroupMembers = (roomId: number, open = refreshGroupUsers) => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  const opened = useRef<number>(null);
  useEffect(() => {
    if (!isConnected || !(roomId > 0)) return;
    // Whoever has scrolled down meanwhile stays where they are.
    void dispatch((opened.current === roomId ? refreshGroupUsers : open)(roomId));
    opened.current = roomId;
  }, [dispatch, isConnected, roomId, open]);
  return useAppSelector(({ chats }) => chats.members[roomId]) ?? NOBODY;
};
