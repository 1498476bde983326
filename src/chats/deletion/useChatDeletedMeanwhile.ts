import { useMemo } from 'react';

import type { ChatKey } from '@/store/chatKey';
import { useAppStore } from '@/store/hooks';

/** Tells, whenever asked, whether the chat has been deleted on this device since it was opened. */
export const useChatDeletedMeanwhile = (key?: ChatKey) => {
  const { getState } = useAppStore();
  return useMemo(() => {
    const deletion = () => (key && getState().chats.deleted[key]) || 0;
    const before = deletion();
    return () => deletion() > before;
  }, [getState, key]);
};
