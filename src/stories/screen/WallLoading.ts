import { useEffect, useEffectEvent } from 'react';

import { keepTrying } from '@/lib/keepTrying';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector } from '@/store/hooks';

import { getUserWall } from '../requests';
import type { Wall } from '../types';

interface WallLoadingProps {
  userId: number;
  /** Only the stories of the last day. */
  live: boolean;
  onLoaded: (userId: number, wall: Wall) => void;
}

/** Asks for somebody's stories until they come. Shows nothing: it is there for as long as they are wanted. */
export function WallLoading({ userId, live, onLoaded }: WallLoadingProps) {
  const isConnected = useAppSelector(selectIsConnected);
  const finish = useEffectEvent(onLoaded);
  useEffect(() => {
    if (!isConnected) return undefined;
    return keepTrying(async () => {
      const wall = await getUserWall(userId, { live });
      if (wall) finish(userId, wall);
      return wall !== null;
    });
  }, [isConnected, userId, live]);
  return null;
}
