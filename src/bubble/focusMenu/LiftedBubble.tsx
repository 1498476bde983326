import { useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, type SharedValue } from 'react-native-reanimated';

import type { Rect } from '@/lib/geometry';
import { warnBg } from '@/lib/warnBg';
import { hideView } from '@/platform/hideView';
import { ViewPicture } from '@/platform/viewSnapshot/ViewPicture';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

/** The bubble's scale while it is pressed. */
const PRESS_SCALE = 0.9;

interface LiftedBubbleProps {
  /** Where the bubble stood. */
  from: Rect;
  /** Where it goes; too low a slot cuts it off at the bottom. */
  slot?: Rect;
  flight: SharedValue<number>;
  view?: View;
  isVisible: boolean;
  fallbackText: string;
  onPicture: () => void;
}

export function LiftedBubble(props: LiftedBubbleProps) {
  const { from, slot = from, flight, view, isVisible, fallbackText, onPicture } = props;
  const styles = useThemedStyles(createStyles);
  const [hasPicture, setHasPicture] = useState(false);

  // Otherwise one would see the bubble twice while the conversation fades.
  useLayoutEffect(
    () => (isVisible && hasPicture && view ? hideView(view) : undefined),
    [isVisible, hasPicture, view],
  );

  // Counted from where it stood: a new slot reaches this style a frame later than the others.
  const fly = useAnimatedStyle(() => {
    const way = flight.get();
    return {
      // It is cut off on the way, not before.
      width: from.width + (slot.width - from.width) * way,
      height: from.height + (slot.height - from.height) * way,
      transform: [
        { translateX: (slot.x - from.x) * way },
        { translateY: (slot.y - from.y) * way },
        { scale: PRESS_SCALE + (1 - PRESS_SCALE) * way },
      ],
    };
  });

  return (
    <Animated.View
      style={[
        styles.slot,
        { left: from.x, top: from.y },
        slot.height < from.height && styles.cut,
        !isVisible && styles.hidden,
        fly,
      ]}
    >
      {!hasPicture && (
        <View style={[styles.placeholder, { height: Math.min(from.height, slot.height) }]}>
          <Text muted numberOfLines={10}>
            {fallbackText}
          </Text>
        </View>
      )}
      {view && (
        <View style={styles.picture}>
          <ViewPicture
            view={view}
            width={from.width}
            height={from.height}
            onShown={() => {
              setHasPicture(true);
              onPicture();
            }}
            onError={(reason) => warnBg('MessageFocusOverlay snapshot', reason)}
          />
        </View>
      )}
    </Animated.View>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    slot: { position: 'absolute', overflow: 'hidden', pointerEvents: 'none' },
    cut: { borderBottomLeftRadius: radius.md, borderBottomRightRadius: radius.md },
    hidden: { opacity: 0 },
    picture: { position: 'absolute', left: 0, top: 0 },
    placeholder: {
      paddingVertical: space.sm,
      paddingHorizontal: space.md,
      borderRadius: radius.md,
      overflow: 'hidden',
      backgroundColor: color.surface,
    },
  });
