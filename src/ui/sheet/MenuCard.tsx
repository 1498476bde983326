import { useLayoutEffect, useRef, type ReactNode } from 'react';
import { StyleSheet, View, type LayoutChangeEvent, type ViewStyle } from 'react-native';
import Animated, {
  useAnimatedScrollHandler,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
  type AnimatedStyle,
  type SharedValue,
} from 'react-native-reanimated';

import type { Point, Rect } from '@/lib/geometry';

import { useThemedStyles, type ThemeTokens } from '../theme';
import { MENU_MIN_WIDTH } from './menuGeometry';
import { easeOut } from './useSheetMotion';

const NOWHERE: Rect = { x: 0, y: 0, width: 0, height: 0 };

/** Where a menu is: there at once at first, then gliding to each new place and size. */
export function useMovingBox(target: Rect | undefined, duration: number) {
  const box = useSharedValue(NOWHERE);
  const placed = useRef(false);
  const { x, y, width, height } = target ?? NOWHERE;
  useLayoutEffect(() => {
    if (width === 0) return;
    const next = { x, y, width, height };
    box.set(placed.current && duration > 0 ? withTiming(next, easeOut(duration)) : next);
    placed.current = true;
  }, [box, duration, x, y, width, height]);
  return box;
}

interface MenuCardProps {
  id: string;
  box: SharedValue<Rect>;
  /** How the card comes and goes. */
  appear: AnimatedStyle<ViewStyle>;
  /** Where it grows from, in fractions of its size. */
  origin?: Point;
  /** The most that the content may take. */
  width: number;
  maxHeight?: number;
  /** New content is made anew: it is measured afresh, and begins at its top. */
  contentKey: string | number;
  /** How far the content has been scrolled. */
  scrolled?: SharedValue<number>;
  onContentLayout: (event: LayoutChangeEvent) => void;
  children: ReactNode;
}

/** The card of a floating menu. Its content finds its own size, whatever the card's is just now. */
export function MenuCard(props: MenuCardProps) {
  const { box, origin = { x: 0.5, y: 0.5 }, width, contentKey, scrolled } = props;
  const styles = useThemedStyles(createStyles);
  const place = useAnimatedStyle(() => {
    const { x, y, width, height } = box.get();
    return { left: x, top: y, width, height };
  });
  const onScroll = useAnimatedScrollHandler(({ contentOffset }) => scrolled?.set(contentOffset.y));
  useLayoutEffect(() => scrolled?.set(0), [scrolled, contentKey]);

  return (
    <Animated.View
      id={props.id}
      style={[
        styles.card,
        // The phone reads whole numbers only.
        { transformOrigin: `${Math.round(origin.x * 100)}% ${Math.round(origin.y * 100)}%` },
        place,
        props.appear,
      ]}
    >
      <Animated.ScrollView
        key={contentKey}
        bounces={false}
        overScrollMode="never"
        showsVerticalScrollIndicator={false}
        // Else the first tap would only put an open keyboard away.
        keyboardShouldPersistTaps="handled"
        scrollEventThrottle={16}
        onScroll={onScroll}
        style={[styles.scroll, { width, maxHeight: props.maxHeight }]}
        contentContainerStyle={styles.content}
      >
        <View
          style={[styles.body, { minWidth: Math.min(MENU_MIN_WIDTH, width) }]}
          onLayout={props.onContentLayout}
        >
          {props.children}
        </View>
      </Animated.ScrollView>
    </Animated.View>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    card: {
      position: 'absolute',
      overflow: 'hidden',
      backgroundColor: color.surface,
      borderRadius: radius.pill,
    },
    scroll: { position: 'absolute', left: 0, top: 0 },
    content: { alignItems: 'flex-start' },
    body: { paddingTop: space.sm },
  });
