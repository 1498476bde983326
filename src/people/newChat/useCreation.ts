import { useRef, useState } from 'react';

import { chatSelection } from '@/navigation/routes';
import { useOpenFromModal } from '@/navigation/useOpenFromModal';
import type { Brought } from '@/store/change';
import type { ChatType } from '@/store/chatKey';
import { useAppStore } from '@/store/hooks';
import type { AppThunk } from '@/store/types';

/**
 * Makes a new chat and opens it, if the user still waits for it. One form makes one chat, however often its
 * button is pressed; whoever comes back to the form later opens what it has made.
 */
export const useCreation = (chatType: ChatType) => {
  const { dispatch, getState } = useAppStore();
  const [seen] = useState(() => getState().chats);
  const openFromModal = useOpenFromModal();
  const [isCreating, setCreating] = useState(false);
  const [madeId, setMadeId] = useState<number | null>(null);
  // A header shows a new state late, and takes presses until then.
  const isUnderWay = useRef(false);

  const open = (chatId: number) => openFromModal(chatSelection({ chatId, chatType }));

  const create = async (creation: AppThunk<Promise<Brought<{ id: number }>>>) => {
    if (madeId !== null) return open(madeId);
    if (isUnderWay.current) return;
    isUnderWay.current = true;
    setCreating(true);
    const made = await dispatch(creation);
    setCreating(false);
    isUnderWay.current = made.ok;
    if (!made.ok) return;
    setMadeId(made.id);
    open(made.id);
  };

  /** Nothing on the form can be changed any more, unless it fails. */
  return { create, seen, isCreating, isFixed: isCreating || madeId !== null };
};
