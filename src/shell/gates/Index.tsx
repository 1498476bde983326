import { Redirect } from 'expo-router';

import { authHold } from '@/navigation/authHold';
import { useAppSelector } from '@/store/hooks';

/** The first address: leads to the screens that fit the session. */
export function Index() {
  const phase = useAppSelector(({ auth }) => auth.phase);
  // The splash covers the screen.
  if (phase === 'unknown' || phase === 'authenticating') return null;
  const hold = authHold(phase);
  if (hold) return <Redirect href={hold.href} />;
  return <Redirect href={phase === 'authenticated' ? '/(app)/(tabs)' : '/(auth)/phone'} />;
}
