import { useEffect } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import { useJustOpened } from '../layout/JustOpened';
import { useThemedStyles, type ThemeTokens } from '../theme';
import { useHasPassed } from '../useHasPassed';
import type { SheetHost, SheetState } from './host';

/** What comes sooner needs no sign that it is on its way. */
const PATIENCE_MS = 400;

/** Stands where a menu will be while a slow line keeps its script away: it can be closed like the menu itself. */
export function AwaitedOverlay({ host, state }: { host: SheetHost; state: SheetState }) {
  const { closing, session } = state;
  const styles = useThemedStyles(createStyles);
  const isLate = useHasPassed(PATIENCE_MS);
  const justOpened = useJustOpened(session);
  useEffect(() => {
    if (closing) host.settle(session);
  }, [host, closing, session]);

  return (
    <View role="dialog" aria-modal style={styles.overlay} {...justOpened}>
      <Pressable
        role="button"
        accessibilityLabel="Закрыть"
        style={[styles.backdrop, isLate && styles.late]}
        onPress={() => host.cancel()}
      >
        {isLate && <ActivityIndicator size="large" color={styles.sign.color} />}
      </Pressable>
    </View>
  );
}

const createStyles = ({ color }: ThemeTokens) =>
  StyleSheet.create({
    overlay: { ...StyleSheet.absoluteFill, zIndex: 2000 },
    backdrop: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    late: { backgroundColor: color.scrimControl },
    sign: { color: color.onMedia },
  });
