/*
 * A pressable that reports to usePauseWhile for as long as a finger is down on it.
 */
import { useState } from 'react';
import type { PressableProps } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import { usePauseWhile } from './pauses';

/** The story waits while it is pressed. */
export function HoldButton(props: PressableProps) {
  const [isPressed, setPressed] = useState(false);
  usePauseWhile(isPressed);
  // A caller's own onPressIn and onPressOut are overridden, since these come after the spread.
  return (
    <Pressable
      role="button"
      hitSlop={4}
      {...props}
      onPressIn={() => setPressed(true)}
      onPressOut={() => setPressed(false)}
    />
  );
}
