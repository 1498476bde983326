import { Redirect } from 'expo-router';
import { useEffect } from 'react';

import { authHold } from '@/navigation/authHold';
import { isLoginPhase } from '@/session/slice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { fetchSupportInfo } from '../support/requests';
import { SignedInStack } from './SignedInStack';
import { SignInFirst } from './SignInFirst';
import { UsernameFirst } from './UsernameFirst';

/** Lets those in who are signed in and owe nothing; leads everybody else where they belong. */
export function AppLayout() {
  const phase = useAppSelector(({ auth }) => auth.phase);
  const hold = authHold(phase);
  useSupportInfo();

  if (hold) return <Redirect href={hold.href} />;
  if (isLoginPhase(phase)) return <SignInFirst />;
  return (
    <>
      <SignedInStack />
      <UsernameFirst />
    </>
  );
}

const useSupportInfo = () => {
  const dispatch = useAppDispatch();
  const isReady = useAppSelector(
    ({ auth, connection }) => auth.phase === 'authenticated' && connection.status === 'connected',
  );
  useEffect(() => {
    if (isReady) void dispatch(fetchSupportInfo());
  }, [dispatch, isReady]);
};
