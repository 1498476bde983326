import { useFocusEffect, usePathname } from 'expo-router';
import { useCallback, useState } from 'react';

import { pushNext } from '@/navigation/openAboveTabs';
import { onboardingLeft } from '@/session/onboarding';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { useHasPassed } from '@/ui/useHasPassed';

import { Splash } from '../Splash';
import { useOnboardingProbe } from './useOnboardingProbe';

const USERNAME_STEP = '/choose-username';

/** A server that is slow to answer doesn't keep anybody from their chats. */
const PATIENCE_MS = 2000;

/** Shows new users the username step, once; what they came for waits beneath it. */
export function UsernameFirst() {
  const dispatch = useAppDispatch();
  const isElsewhere = usePathname() !== USERNAME_STEP;
  const isOwed = useAppSelector(({ auth }) => auth.needsOnboarding);
  const hasJustSignedIn = useAppSelector(({ auth }) => auth.phone !== null);
  const isKnown = useOnboardingProbe();
  const isLate = useHasPassed(PATIENCE_MS);
  const [wasShown, setWasShown] = useState(false);
  if (isOwed && !isElsewhere && !wasShown) setWasShown(true);

  useFocusEffect(
    useCallback(() => {
      if (!isOwed || !isElsewhere) return;
      // Going back is one more way to skip it.
      if (wasShown) dispatch(onboardingLeft());
      else pushNext(USERNAME_STEP);
    }, [dispatch, isOwed, isElsewhere, wasShown]),
  );

  const isAsking = hasJustSignedIn && !isKnown && !isLate;
  return (isOwed || isAsking) && isElsewhere && !wasShown && <Splash />;
}
