import { useSegments, useUnstableGlobalHref } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';

import { setPendingRoute } from '@/navigation/pendingRoute';

import { LeaveApp } from './LeaveApp';

/** Leads to sign-in. `returns`: and from there to what the visitor has opened. */
export function SignInFirst({ returns }: { returns: boolean }) {
  const [group]: string[] = useSegments();
  const address = useUnstableGlobalHref();
  // The router tells it a moment late.
  const isKnown = group === '(app)';

  const remember = useEffectEvent(() => {
    if (returns && address && address !== '/') setPendingRoute(address);
  });
  useEffect(() => {
    if (isKnown) remember();
  }, [isKnown]);

  return isKnown && <LeaveApp to="/(auth)/phone" />;
}
