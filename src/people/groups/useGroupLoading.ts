import { useEffect, useEffectEvent, useRef } from 'react';

import { keepTrying } from '@/lib/keepTrying';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector } from '@/store/hooks';

/** Loads what a screen shows of a group, with each connection anew, and again until `load` has worked. */
export const useGroupLoading = (
  roomId: number,
  load: (isFirstTime: boolean) => Promise<boolean>,
) => {
  const isConnected = useAppSelector(selectIsConnected);
  // Whoever is put out of the group and let in again has lost all that was loaded.
  const isKnown = useAppSelector(({ chats }) => !!chats.rooms[roomId]);
  const loaded = useRef<number>(null);
  const loadNow = useEffectEvent(load);
  useEffect(() => {
    if (!isConnected || !(roomId > 0)) return;
    return keepTrying(() => {
      const isFirstTime = loaded.current !== roomId;
      loaded.current = roomId;
      return loadNow(isFirstTime);
    });
  }, [isConnected, isKnown, roomId]);
};
