import { useMemo, useSyncExternalStore, type ReactNode } from 'react';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';

import { BAR_BOTTOM } from '@/calls/overlay/barPlace';
import { callBar } from '@/calls/overlay/callCover';

/** Screens keep clear of a minimised call as they do of the system's own bar, so that it hides no title or button. */
export function BelowCallBar({ children }: { children: ReactNode }) {
  const insets = useSafeAreaInsets();
  const hasBar = useSyncExternalStore(callBar.subscribe, callBar.get);
  const clear = useMemo(
    () => (hasBar ? { ...insets, top: insets.top + BAR_BOTTOM } : insets),
    [insets, hasBar],
  );
  return <SafeAreaInsetsContext value={clear}>{children}</SafeAreaInsetsContext>;
}
