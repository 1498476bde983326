import { useState } from 'react';
import type { GestureResponderEvent, PressableProps, StyleProp, ViewStyle } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import { createDoubleTap } from './doubleTap';
import { useHeartBurst } from './HeartLayer';

interface DoubleTapLikeProps extends Omit<PressableProps, 'style'> {
  enabled: boolean;
  /** A heart shows: the tap adds the reaction and doesn't take it back. */
  burst: boolean;
  onDoubleTap: () => void;
  style?: StyleProp<ViewStyle>;
}

/**
 * The press area of a message or a post, which two taps like. What can be tapped inside it keeps its
 * taps to itself, so that nobody likes a message by following its link twice.
 */
export function DoubleTapLike({
  enabled,
  burst,
  onDoubleTap,
  onPress,
  onLongPress,
  style,
  ...area
}: DoubleTapLikeProps) {
  const [isSecondTap] = useState(createDoubleTap);
  const showHeart = useHeartBurst();

  const press = (event: GestureResponderEvent) => {
    const finger = fingerOf(event);
    // Keyboards and screen readers can't press long, and have no other use for a press.
    if (!finger) return (onLongPress ?? onPress)?.(event);
    if (!enabled || !isSecondTap({ ...finger, at: event.timeStamp })) return onPress?.(event);
    if (burst) showHeart(finger);
    onDoubleTap();
  };
  return (
    <Pressable {...area} onPress={press} onLongPress={onLongPress} style={[unselectable, style]} />
  );
}

// In browsers the second tap would select a word, and be no press.
const unselectable = { userSelect: 'none' } as ViewStyle;

const fingerOf = ({ nativeEvent }: Partial<GestureResponderEvent>) =>
  nativeEvent?.pageX || nativeEvent?.pageY ? { x: nativeEvent.pageX, y: nativeEvent.pageY } : null;
