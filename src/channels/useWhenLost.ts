import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';

import { useAppSelector } from '@/store/hooks';

import { selectIsChannelLost } from './selectors';

/** Tells a view whose channel is deleted, by its user or somebody else, as soon as it is the one shown. */
export const useWhenLost = (channelId: number, close: () => void) => {
  const isLost = useAppSelector(selectIsChannelLost(channelId));
  const isFocused = useIsFocused();
  const onLost = useEffectEvent(close);
  useEffect(() => {
    if (isLost && isFocused) onLost();
  }, [isLost, isFocused]);
};
