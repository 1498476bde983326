import { shallowEqual } from 'react-redux';

import { selectChatFace, UNNAMED_CHAT } from '@/chats/chatFace';
import { useAppSelector } from '@/store/hooks';

import type { CallRecord } from '../types';

export interface CallNames {
  title: string;
  avatar: string | null;
  /** Of whom rings or is rung; null when nobody has told. */
  caller: string | null;
}

export const useCallNames = (call: CallRecord): CallNames => {
  const { chatType, peer } = call;
  const { title, avatar = null } = useAppSelector(
    (state) => selectChatFace(state, call),
    shallowEqual,
  );
  const known = useAppSelector(({ users }) => peer && users.entities.get(peer.userId)?.name);
  const caller = known || peer?.name || null;
  if (chatType === 'group') return { title: title || UNNAMED_CHAT.group, avatar, caller };
  return { title: caller ?? 'Собеседник', avatar: avatar ?? peer?.avatar ?? null, caller };
};
