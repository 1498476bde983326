import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { refreshGroupUsers } from './memberPages';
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
