import {
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
  type ComponentProps,
  type ReactNode,
} from 'react';
import { StyleSheet, type View } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated';

import { useReducedMotion } from '@/platform/reducedMotion';
import { theme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { bubbleRowInsets } from './mediaBubbleLayout';
import type { MessageBubbleProps } from './MessageBubble';

const POP = { scale: 0.92, duration: 135 };
const POP_BACK = { damping: 10, stiffness: 150, mass: 0.6 };

/** Between a bubble's edge and its words. */
export const BUBBLE_PADDING = { horizontal: theme.space.md, vertical: theme.space.sm };

const WIDEST = 0.8;

/** What a bubble of words has for its content at most, in a column of this width. */
export const wordsWidth = (columnWidth: number, hasAvatarColumn: boolean) => {
  const row = columnWidth - bubbleRowInsets(theme, false);
  const bubble = Math.min(WIDEST * row, columnWidth - bubbleRowInsets(theme, hasAvatarColumn));
  return Math.floor(bubble - 2 * (BUBBLE_PADDING.horizontal + StyleSheet.hairlineWidth));
};

interface BubbleFrameProps extends Pick<
  MessageBubbleProps,
  'message' | 'mine' | 'active' | 'views'
> {
  /** "flush": the content reaches the edges; "bare": there is no bubble, only what it would hold. */
  look?: 'padded' | 'flush' | 'bare';
  width?: number;
  /** It may take the whole row. */
  isWide?: boolean;
  style?: ComponentProps<typeof Animated.View>['style'];
  children: ReactNode;
}

/** The bubble itself, which the screen measures and takes pictures of. */
export function BubbleFrame(props: BubbleFrameProps) {
  const { message, mine, views, look = 'padded', width, isWide = look === 'flush' } = props;
  const styles = useThemedStyles(createStyles);
  const view = useRef<View>(null);
  const [pop, setPop] = useState<PopStyle>();

  useLayoutEffect(() => {
    const node = view.current;
    if (!node || !views) return;
    const maps = [views.bubbleNodes, views.bubbleSnapNodes];
    maps.forEach((map) => map.set(message.id, node));
    return () =>
      maps.forEach((map) => {
        if (map.get(message.id) === node) map.delete(message.id);
      });
  }, [message.id, views]);

  return (
    <Animated.View
      ref={view}
      style={[
        styles.frame,
        isWide && styles.wide,
        look !== 'bare' && (mine ? styles.own : styles.others),
        styles[look],
        width !== undefined && { width },
        props.style,
        pop,
      ]}
    >
      {props.children}
      {(props.active || pop) && <PressPop active={props.active ?? false} onStyle={setPop} />}
    </Animated.View>
  );
}

type PopStyle = ReturnType<typeof usePop>;

/**
 * Shrinks the bubble for a moment when its menu opens. Few bubbles are ever pressed, and an animated style
 * costs as much as the rest of one, so they get it only then.
 */
function PressPop({ active, onStyle }: { active: boolean; onStyle: (style: PopStyle) => void }) {
  const style = usePop(active);
  useLayoutEffect(() => onStyle(style), [onStyle, style]);
  return null;
}

function usePop(active: boolean) {
  const reduced = useReducedMotion();
  const scale = useSharedValue(1);
  useEffect(() => {
    if (!active || reduced) return;
    scale.set(
      withSequence(withTiming(POP.scale, { duration: POP.duration }), withSpring(1, POP_BACK)),
    );
    return () => scale.set(1);
  }, [active, reduced, scale]);
  // In a busy browser the first frame may be older than the animation, which then starts far below zero.
  return useAnimatedStyle(() => ({ transform: [{ scale: Math.max(POP.scale, scale.get()) }] }));
}

const createStyles = ({ color, radius, space }: ThemeTokens) => {
  const surface = { borderRadius: radius.md, borderWidth: StyleSheet.hairlineWidth };
  return StyleSheet.create({
    frame: { maxWidth: `${100 * WIDEST}%`, flexShrink: 1 },
    wide: { maxWidth: '100%' },
    own: {
      ...surface,
      borderBottomRightRadius: space.xs,
      backgroundColor: color.bubbleMine,
      borderColor: color.bubbleMineBorder,
    },
    others: {
      ...surface,
      borderBottomLeftRadius: space.xs,
      backgroundColor: color.surface,
      borderColor: color.border,
    },
    padded: {
      paddingHorizontal: BUBBLE_PADDING.horizontal,
      paddingVertical: BUBBLE_PADDING.vertical,
      gap: space.xs,
    },
    flush: { overflow: 'hidden' },
    bare: {},
  });
};
