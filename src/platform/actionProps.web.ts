import type { KeyboardEvent, MouseEvent } from 'react';
import type { AccessibilityActionInfo, ViewProps } from 'react-native';

/** The gestures take the keys for a finger, so they mustn't click as well. */
const keepFromClicking = (event: KeyboardEvent) => {
  if (event.key === 'Enter' || event.key === ' ') event.preventDefault();
};

/** Browsers have no menu of actions. A screen reader clicks, like a finger, but without having pressed anything. */
export const actionProps = (
  _actions: readonly AccessibilityActionInfo[],
  onAction: (name: string) => void,
) =>
  ({
    onClick: ({ detail }: MouseEvent) => detail === 0 && onAction('activate'),
    onKeyDown: keepFromClicking,
    onKeyUp: keepFromClicking,
  }) as ViewProps;
