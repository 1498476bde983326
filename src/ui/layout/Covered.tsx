import { createContext, use, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

const CoveredContext = createContext(false);

/** Whether something lies above the screen that asks. */
export const useIsCovered = () => use(CoveredContext);

interface CoveredProps {
  /** A menu or a dialog lies above. */
  isCovered: boolean;
  children: ReactNode;
}

/** Android's screen reader keeps to a menu or a call only when all that it covers is hidden from it. */
export function HiddenFromReader({
  isHidden,
  children,
}: {
  isHidden: boolean;
  children: ReactNode;
}) {
  return (
    <View
      importantForAccessibility={isHidden ? 'no-hide-descendants' : 'auto'}
      // Otherwise all of it would be hung into another native view each time.
      collapsable={false}
      style={styles.fill}
    >
      {children}
    </View>
  );
}

export function Covered({ isCovered, children }: CoveredProps) {
  const isBelow = useIsCovered();
  return (
    <HiddenFromReader isHidden={isCovered}>
      <CoveredContext value={isBelow || isCovered}>{children}</CoveredContext>
    </HiddenFromReader>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
