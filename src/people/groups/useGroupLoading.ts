import { useEffect, useEffectEvent, useRef } from 'react';

import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector } from '@/store/hooks';

/** Loads what a screen shows of a group, with each connection anew. */
export const useGroupLoading = (roomId: number, load: (isFirstTime: boolean) => void) => {
  const isConnected = useAppSelector(selectIsConnected);
  // Whoever is put out of the group and let in again has lost all that was loaded.
  const isKnown = useAppSelector(({ chats }) => !!chats.rooms[roomId]);
  const loaded = useRef<number>(null);
  const loadNow = useEffectEvent(load);
  useEffect(() => {
    if (!isConnected || !(roomId > 0)) return;
    loadNow(loaded.current !== roomId);
    loaded.current = roomId;
  }, [isConnected, isKnown, roomId]);
};
