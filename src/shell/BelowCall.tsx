import { useMemo, useSyncExternalStore, type ReactNode } from 'react';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';

import { BAR_HEIGHT, BAR_TOP, callBar, callCover } from '@/calls/overlay/callCover';
import { HiddenFromReader } from '@/ui/layout/Covered';
import { OutOfSightContext } from '@/ui/useIsInForeground';

/**
 * The app as a call leaves it. Its full screen hides everything. Of a minimised one screens keep clear as they do of
 * the system's own bar, so that it hides no title or button.
 */
export function BelowCall({ children }: { children: ReactNode }) {
  const isCovered = useSyncExternalStore(callCover.subscribe, callCover.get);
  const hasBar = useSyncExternalStore(callBar.subscribe, callBar.get);
  const insets = useSafeAreaInsets();
  const clear = useMemo(
    () => (hasBar ? { ...insets, top: insets.top + BAR_TOP + BAR_HEIGHT } : insets),
    [insets, hasBar],
  );
  return (
    <HiddenFromReader isHidden={isCovered}>
      <OutOfSightContext value={isCovered}>
        <SafeAreaInsetsContext value={clear}>{children}</SafeAreaInsetsContext>
      </OutOfSightContext>
    </HiddenFromReader>
  );
}
