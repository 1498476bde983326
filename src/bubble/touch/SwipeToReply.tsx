import { useState, type ReactNode } from 'react';
import { StyleSheet, type StyleProp, type ViewStyle } from 'react-native';
import Animated, { makeMutable, useAnimatedStyle, type SharedValue } from 'react-native-reanimated';

import { Icon } from '@/ui/controls';

import { useSwipeTouch } from './ReplySwipeArea';
import { swipeProgress } from './swipe';

interface SwipeToReplyProps {
  enabled: boolean;
  onReply: () => void;
  /** Without a transform, which the swipe needs. */
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/**
 * Replies when it is dragged to the left; it must lie in a `ReplySwipeArea`. One that nobody has touched
 * is a single view, since a chat has many.
 */
export function SwipeToReply({ enabled, onReply, style, children }: SwipeToReplyProps) {
  const touch = useSwipeTouch();
  const [offset, setOffset] = useState<SharedValue<number> | null>(null);
  const [isMoved, setMoved] = useState(false);

  // Phones tell of touches, browsers of pointers.
  const onTouch = () => {
    if (!enabled) return;
    const own = offset ?? makeMutable(0);
    setOffset(own);
    touch({ offset: own, setMoved, reply: onReply });
  };
  return (
    <Animated.View
      style={[swipeable, style, offset && { transform: [{ translateX: offset }] }]}
      onTouchStart={onTouch}
      onPointerDown={onTouch}
    >
      {isMoved && offset && <ReplyMark offset={offset} />}
      {children}
    </Animated.View>
  );
}

/** Stands still behind the row that moves away. */
function ReplyMark({ offset }: { offset: SharedValue<number> }) {
  const shown = useAnimatedStyle(() => {
    const progress = swipeProgress(-offset.get());
    return {
      opacity: progress,
      transform: [{ translateX: -offset.get() }, { scale: 0.6 + 0.4 * progress }],
    };
  });
  return (
    <Animated.View style={[styles.mark, shown]}>
      <Icon name="corner-up-left" size={22} color="accent" />
    </Animated.View>
  );
}

// Browsers take a sideways drag for themselves otherwise.
const swipeable = { touchAction: 'pan-y' } as ViewStyle;

const styles = StyleSheet.create({
  mark: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    right: 20,
    justifyContent: 'center',
    pointerEvents: 'none',
  },
});
