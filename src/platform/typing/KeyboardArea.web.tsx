import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

/** The browser shrinks the page by itself. */
export function KeyboardArea({ children }: { children: ReactNode }) {
  return <View style={styles.fill}>{children}</View>;
}

const styles = StyleSheet.create({
  // What has no room in a low window goes under the header, not off the lower edge.
  fill: { flex: 1, justifyContent: 'flex-end' },
});
