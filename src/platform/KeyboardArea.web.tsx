import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

/** The browser shrinks the page by itself. */
export function KeyboardArea({ children }: { children: ReactNode }) {
  return <View style={styles.fill}>{children}</View>;
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
