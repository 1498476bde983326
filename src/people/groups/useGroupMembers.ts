import { useEffect, useRef } from 'react';

import { keepTrying } from '@/lib/keepTrying';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { loadMoreGroupUsers, refreshGroupUsers } from './memberPages';
import { useGroupLoading } from './useGroupLoading';

const NOBODY: readonly number[] = [];

/** The members loaded so far, brought up to date with each connection; `open` loads them the first time. */
export const useGroupMembers = (roomId: number, open = refreshGroupUsers) => {
  const dispatch = useAppDispatch();
  useGroupLoading(roomId, (isFirstTime) =>
    dispatch((isFirstTime ? open : refreshGroupUsers)(roomId)),
  );
  return useAppSelector(({ chats }) => chats.members[roomId]) ?? NOBODY;
};

/** Returns what to call when the reader comes near the last member: that is told once for each page. */
export const useMoreMembers = (roomId: number) => {
  const dispatch = useAppDispatch();
  const isTrying = useRef(false);
  const stopTrying = useRef(() => {});
  useEffect(() => () => stopTrying.current(), []);

  return () => {
    if (isTrying.current) return;
    isTrying.current = true;
    stopTrying.current = keepTrying(async () => {
      const isDone = await dispatch(loadMoreGroupUsers(roomId));
      isTrying.current = !isDone;
      return isDone;
    });
  };
};
