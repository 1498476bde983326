import { useMemo, useSyncExternalStore, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';

import { BAR_HEIGHT, BAR_TOP, callBar, callCover } from '@/calls/overlay/callCover';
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
    <View
      importantForAccessibility={isCovered ? 'no-hide-descendants' : 'auto'}
      // Otherwise all of it would be hung into another native view each time.
      collapsable={false}
      style={styles.fill}
    >
      <OutOfSightContext value={isCovered}>
        <SafeAreaInsetsContext value={clear}>{children}</SafeAreaInsetsContext>
      </OutOfSightContext>
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
