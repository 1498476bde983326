import { useMemo, useSyncExternalStore, type ReactNode } from 'react';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';

import { BAR_HEIGHT, BAR_TOP, callBar } from '@/calls/overlay/callCover';

/** Screens keep clear of a minimised call as they do of the system's own bar, so that it hides no title or button. */
export function BelowCallBar({ children }: { children: ReactNode }) {
  const insets = useSafeAreaInsets();
  const hasBar = useSyncExternalStore(callBar.subscribe, callBar.get);
  const clear = useMemo(
    () => (hasBar ? { ...insets, top: insets.top + BAR_TOP + BAR_HEIGHT } : insets),
    [insets, hasBar],
  );
  return <SafeAreaInsetsContext value={clear}>{children}</SafeAreaInsetsContext>;
}
