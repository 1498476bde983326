import { useAppSelector } from '@/store/hooks';

import type { CallRecord } from '../types';

export interface CallNames {
  title: string;
  avatar: string | null;
  /** Of whom rings or is rung; null when nobody has told. */
  caller: string | null;
}

export const useCallNames = ({ chatType, chatId, peer }: CallRecord): CallNames => {
  const user = useAppSelector(({ users }) => (peer ? users.entities.get(peer.userId) : undefined));
  const group = useAppSelector(({ chats }) =>
    chatType === 'group' ? chats.rooms[chatId] : undefined,
  );
  const caller = user?.name || peer?.name || null;
  if (chatType === 'group') {
    return { title: group?.name || 'Группа', avatar: group?.avatar ?? null, caller };
  }
  return { title: caller ?? 'Собеседник', avatar: user?.avatar ?? peer?.avatar ?? null, caller };
};
