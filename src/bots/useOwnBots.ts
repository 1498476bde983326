import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';

import { keepTrying } from '@/lib/keepTrying';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import type { BotSummary } from './botEditorRoute';
import { loadMyBots } from './requests';

/** In sight and connected: a view learns anew how things stand whenever this begins. */
export const useIsLive = () => {
  const isFocused = useIsFocused();
  const isConnected = useAppSelector(selectIsConnected);
  return isFocused && isConnected;
};

/**
 * Hands over the user's own bots, as the server lists them now; null when they couldn't be had, which goes on
 * being tried while that may help. A view that is changing a bot pauses: an answer from before the change would
 * undo it.
 */
export const useOwnBots = (receive: (bots: BotSummary[] | null) => void, isPaused = false) => {
  const dispatch = useAppDispatch();
  const isWanted = useIsLive() && !isPaused;
  const onAnswer = useEffectEvent(receive);
  useEffect(() => {
    if (!isWanted) return;
    return keepTrying(async (isCurrent) => {
      const { bots, decided } = await dispatch(loadMyBots());
      if (isCurrent()) onAnswer(bots);
      return decided;
    });
  }, [dispatch, isWanted]);
};
