import { createContext, use, type ReactNode } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';

import { useJustOpened } from './JustOpened';

const CoveredContext = createContext(false);

/** Whether something lies above the screen that asks. */
export const useIsCovered = () => use(CoveredContext);

interface CoveredProps {
  /** A menu or a dialog lies above. */
  isCovered: boolean;
  children: ReactNode;
}

interface HiddenFromReaderProps extends ViewProps {
  isHidden: boolean;
}

/** Android's screen reader keeps to a menu or a call only when all that it covers is hidden from it. */
export function HiddenFromReader({ isHidden, ...props }: HiddenFromReaderProps) {
  return (
    <View
      {...props}
      importantForAccessibility={isHidden ? 'no-hide-descendants' : 'auto'}
      // Otherwise all of it would be hung into another native view each time.
      collapsable={false}
      style={styles.fill}
    />
  );
}

export function Covered({ isCovered, children }: CoveredProps) {
  const isBelow = useIsCovered();
  // Whoever presses twice in a menu means nothing of what lies there once it has closed.
  const justUncovered = useJustOpened(isCovered);
  return (
    <HiddenFromReader isHidden={isCovered} {...justUncovered}>
      <CoveredContext value={isBelow || isCovered}>{children}</CoveredContext>
    </HiddenFromReader>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
