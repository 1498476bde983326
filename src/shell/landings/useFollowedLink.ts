import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';

import { setPendingRoute } from '@/navigation/pendingRoute';
import type { Address } from '@/navigation/types';
import { isLoginPhase } from '@/session/slice';
import { useAppSelector } from '@/store/hooks';

import { useLeaveLanding } from './useLeaveLanding';

export type FollowResult<Failure> = { route: Address } | { failure: Failure };

/**
 * Opens what a link leads to, once somebody is signed in; until then the link's path is remembered.
 * `follow` gives the address, or why there is none. Before it changes anything, it asks whether the
 * user still waits for that.
 */
export const useFollowedLink = <Failure extends string>(
  path: string | null,
  follow: (isWanted: () => boolean) => Promise<FollowResult<Failure> | null>,
) => {
  const { phase, userId } = useAppSelector(({ auth }) => auth);
  /** Stays after a logout. */
  const [openedBy, setOpenedBy] = useState(userId);
  if (userId !== null && userId !== openedBy) setOpenedBy(userId);
  const isFocused = useIsFocused();
  const [attempt, setAttempt] = useState(0);
  const [failure, setFailure] = useState<Failure | null>(null);
  const [isRetrying, setRetrying] = useState(false);
  const { openFromLanding, toSignIn, toChats } = useLeaveLanding();

  const start = useEffectEvent(follow);
  const finish = useEffectEvent((result: FollowResult<Failure>) => {
    setRetrying(false);
    if ('route' in result) openFromLanding(result.route);
    else setFailure(result.failure);
  });
  const signInFirst = useEffectEvent(() => {
    if (path) setPendingRoute(path, openedBy);
    toSignIn();
  });

  useEffect(() => {
    if (!isFocused) return;
    if (isLoginPhase(phase)) return signInFirst();
    if (phase !== 'authenticated' || !path) return;
    let isWanted = true;
    void start(() => isWanted).then((result) => result && isWanted && finish(result));
    return () => void (isWanted = false);
  }, [path, phase, isFocused, attempt]);

  return {
    failure,
    /** The start screen covers the app, or sign-in is about to. */
    isHidden: phase === 'unknown' || phase === 'authenticating' || isLoginPhase(phase),
    /** The button that tries again. The notice stays meanwhile, or a second press would hit what comes. */
    again: {
      label: 'Повторить',
      busy: isRetrying,
      onPress() {
        setRetrying(true);
        setAttempt(attempt + 1);
      },
    },
    toChats,
  };
};
