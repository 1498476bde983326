/*
 * Dispatches `needsOnboarding` while a user is signed in and connected, and stores the id of the
 * user it got an answer for. If all tries of a round fail, the next one waits until the effect
 * runs again, as after a reconnect.
 */
import { useEffect, useState } from 'react';

import { needsOnboarding } from '@/session/onboarding';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

const MAX_TRIES = 3;
const PAUSE_MS = 2000;

const pause = () => new Promise((resolve) => setTimeout(resolve, PAUSE_MS));

/** Asks once per session whether the user still has to choose a username; true once that is known. */
export const useOnboardingProbe = () => {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(({ auth }) =>
    auth.phase === 'authenticated' ? auth.userId : null,
  );
  const isConnected = useAppSelector(selectIsConnected);
  const [answeredFor, setAnsweredFor] = useState<number | null>(null);
  // Forgets the answer at sign-out, during the render itself, so that the same user is asked about
  // anew next time.
  if (userId === null && answeredFor !== null) setAnsweredFor(null);
  // With nobody signed in both sides are null, so this is true and the effect asks nothing.
  const isAnswered = userId === answeredFor;

  useEffect(() => {
    if (!isConnected || isAnswered) return;
    let isCancelled = false;
    const probe = async () => {
      for (let tries = 0; tries < MAX_TRIES && !isCancelled; tries++) {
        const answer = await dispatch(needsOnboarding());
        // The effect may have ended during the request; its answer could then belong to a user who
        // has left.
        if (isCancelled) return;
        if (answer !== null) return setAnsweredFor(userId);
        await pause();
      }
    };
    void probe();
    return () => {
      isCancelled = true;
    };
  }, [dispatch, userId, isConnected, isAnswered]);

  return isAnswered;
};
