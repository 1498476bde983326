/*
 * Draws the frosted surface and centres its children in a column of limited width. The side insets
 * are padding on the surface, so the blur runs on beneath them while the content keeps clear.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { BAND_BLUR, FrostedSurface } from '@/ui/controls';
import { theme } from '@/ui/theme';

/** What the composer stands on, under messages and posts. */
export function ComposerBand({ children }: { children: ReactNode }) {
  const { left, right } = useSafeAreaInsets();
  return (
    <FrostedSurface
      intensity={BAND_BLUR}
      fade="top"
      style={{ paddingLeft: left, paddingRight: right }}
      contentStyle={styles.column}
    >
      {children}
    </FrostedSurface>
  );
}

const styles = StyleSheet.create({
  column: { width: '100%', maxWidth: theme.layout.content, alignSelf: 'center' },
});
