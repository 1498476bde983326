import { useEffect, useEffectEvent } from 'react';

import { keepTrying } from '@/lib/keepTrying';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector } from '@/store/hooks';

import { askForWall, NO_STORIES } from '../requests';
import type { Wall } from '../types';

interface WallLoadingProps {
  userId: number;
  /** Only the stories of the last day. */
  live: boolean;
  /** The user is waiting for them now. */
  isShown: boolean;
  onLoaded: (userId: number, wall: Wall) => void;
}

/** Asks for somebody's stories until they come. Shows nothing: it is there for as long as they are wanted. */
export function WallLoading({ userId, live, isShown, onLoaded }: WallLoadingProps) {
  const isConnected = useAppSelector(selectIsConnected);
  const finish = useEffectEvent(onLoaded);
  useEffect(() => {
    if (!isConnected) return undefined;
    let refusals = 0;
    return keepTrying(async () => {
      const { wall, isUnexplained } = await askForWall(userId, { live });
      if (isUnexplained) refusals += 1;
      // The others in the row mustn't wait for ever. Until then, the refusal may pass.
      const stories = wall ?? (isShown && refusals > 1 ? NO_STORIES : null);
      if (stories) finish(userId, stories);
      return stories !== null;
    });
  }, [isConnected, userId, live, isShown]);
  return null;
}
