import { useFocusEffect, useRouter, useSegments, useUnstableGlobalHref } from 'expo-router';
import { useCallback, useState } from 'react';

import { setPendingRoute } from '@/navigation/pendingRoute';

/** Leads to sign-in and remembers where the visitor wanted to go. */
export function SignInFirst() {
  const router = useRouter();
  const [group]: string[] = useSegments();
  const address = useUnstableGlobalHref();
  // The router tells it a moment late, and forgets it soon, since the screens are gone.
  const [wanted, setWanted] = useState<string | null>(null);
  if (group === '(app)' && wanted === null) setWanted(address);

  useFocusEffect(
    useCallback(() => {
      if (wanted === null) return;
      if (wanted && wanted !== '/') setPendingRoute(wanted);
      router.replace('/(auth)/phone');
    }, [router, wanted]),
  );
  return null;
}
