import type { AccessibilityActionInfo, ViewProps } from 'react-native';

/** For a button that fingers use in their own way: a screen reader's press, "activate", and what it has in its menu. */
export const actionProps = (
  accessibilityActions: readonly AccessibilityActionInfo[],
  onAction: (name: string) => void,
): ViewProps => ({
  accessible: true,
  accessibilityActions,
  onAccessibilityAction: ({ nativeEvent: { actionName } }) => onAction(actionName),
});
