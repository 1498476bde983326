import { useEffect } from 'react';

import { authHold } from '@/navigation/authHold';
import { isLoginPhase } from '@/session/slice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { selectIsConnected } from '@/store/selectIsConnected';

import { LeaveApp } from './LeaveApp';
import { SignedInStack } from './SignedInStack';
import { SignInFirst } from './SignInFirst';
import { UsernameFirst } from './UsernameFirst';
import { fetchSupportInfo } from '../support/requests';

/** Lets those in who are signed in and owe nothing; leads everybody else where they belong. */
export function AppLayout() {
  useSupportInfo();
  return (
    <>
      <SignedInStack />
      <Gatekeeper />
    </>
  );
}

function Gatekeeper() {
  const phase = useAppSelector(({ auth }) => auth.phase);
  const hold = authHold(phase);
  if (hold) return <LeaveApp to={hold.href} />;
  return isLoginPhase(phase) ? <SignInFirst /> : <UsernameFirst />;
}

const useSupportInfo = () => {
  const dispatch = useAppDispatch();
  const isReady = useAppSelector(
    (state) => state.auth.phase === 'authenticated' && selectIsConnected(state),
  );
  useEffect(() => {
    if (isReady) void dispatch(fetchSupportInfo());
  }, [dispatch, isReady]);
};
