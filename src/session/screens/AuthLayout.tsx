import { router, Stack, useFocusEffect } from 'expo-router';
import { useCallback } from 'react';

import { authHold } from '@/navigation/authHold';
import { closeAll, openAboveTabs, TABS } from '@/navigation/openAboveTabs';
import { consumePendingRoute } from '@/navigation/pendingRoute';
import { stackSwipeBackOptions } from '@/navigation/stackSwipeBackOptions';
import { useAppSelector, useAppStore } from '@/store/hooks';

/** Leads out of the sign-in screens as soon as the session allows, or to the gate that holds it. */
export function AuthLayout() {
  const phase = useAppSelector(({ auth }) => auth.phase);
  // The stack opens what is there, and nothing lies beneath a gate to go back to.
  const hold = authHold(phase)?.segment;
  return (
    <>
      <Stack screenOptions={{ headerShown: false, ...stackSwipeBackOptions }}>
        <Stack.Protected guard={!hold}>
          <Stack.Screen name="phone" />
          <Stack.Screen name="code" />
          <Stack.Screen name="name" />
        </Stack.Protected>
        <Stack.Protected guard={hold === 'invite'}>
          <Stack.Screen name="invite" />
        </Stack.Protected>
        <Stack.Protected guard={hold === 'phone-required'}>
          <Stack.Screen name="phone-required" />
        </Stack.Protected>
      </Stack>
      {phase === 'authenticated' && <Enter />}
    </>
  );
}

/** Closes the sign-in screens and leads to the chats, and on to what the visitor came for. */
function Enter() {
  const store = useAppStore();
  useFocusEffect(
    useCallback(() => {
      void closeAll().then(() => {
        const wanted = consumePendingRoute(store.getState().auth.userId);
        if (wanted) openAboveTabs(wanted);
        else router.replace(TABS);
      });
    }, [store]),
  );
  return null;
}
