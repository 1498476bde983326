import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

interface CoveredProps {
  /** A menu or a dialog lies above. */
  isCovered: boolean;
  children: ReactNode;
}

/** Android's screen reader keeps to a menu only when all that it covers is hidden from it. */
export const Covered = ({ isCovered, children }: CoveredProps) => (
  <View
    importantForAccessibility={isCovered ? 'no-hide-descendants' : 'auto'}
    // Otherwise all of it would be hung into another native view each time.
    collapsable={false}
    style={styles.fill}
  >
    {children}
  </View>
);

const styles = StyleSheet.create({ fill: { flex: 1 } });
