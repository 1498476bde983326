import { useEffect, useState } from 'react';

import { authHold } from '@/navigation/authHold';
import { isLoginPhase } from '@/session/slice';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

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
  const { phase, userId } = useAppSelector(({ auth }) => auth);
  const [hadUser, setHadUser] = useState(false);
  if (userId !== null && !hadUser) setHadUser(true);
  const hold = authHold(phase);
  if (hold) return <LeaveApp to={hold.href} />;
  if (!isLoginPhase(phase)) return <UsernameFirst />;
  // Where the last user was is nothing for the next one.
  return <SignInFirst returns={!hadUser} />;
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
