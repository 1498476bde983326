/*
 * Shows a row of chips, one for each active reaction, with its emoji and count. `activeReactions`
 * picks and orders them, and the user's own are highlighted. Taps and long presses pass through
 * `useTapUnlessLongPress` before they reach a chip, which reports its reaction's key. Children,
 * such as the time of a message, join the same wrapping row.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  FadeIn,
  FadeOut,
  LayoutAnimationConfig,
  LinearTransition,
} from 'react-native-reanimated';

import { type ReactionKey } from '@/messages/reactions/available';
import { activeReactions } from '@/messages/reactions/given';
import type { ReactionSummary } from '@/messages/types';
import { Pressable } from '@/platform/Pressable';
import { useReducedMotion } from '@/platform/reducedMotion';
import { useTapUnlessLongPress } from '@/ui/longPress';
import { Text, useTextScaleFactor } from '@/ui/text';
import { theme, useTheme } from '@/ui/theme';

import { inkOf } from '../ink';

const MOTION = {
  // Cubic, slowing down: browsers only know easings that are given as a curve.
  layout: LinearTransition.duration(200).easing(Easing.bezier(0.215, 0.61, 0.355, 1)),
  entering: FadeIn.duration(160),
  exiting: FadeOut.duration(120),
};

interface ReactionChipsProps {
  reactions: ReactionSummary['reactions'];
  order?: string[];
  /** The user's own. */
  userReactions: readonly string[];
  /** They stand in an own bubble. */
  mine?: boolean;
  onPress?: (reaction: ReactionKey) => void;
  onLongPress?: (reaction: ReactionKey) => void;
  /** Stands after the last one, or below it. */
  children?: ReactNode;
}

/** What people felt about a message, and how many. */
export function ReactionChips({
  reactions,
  order,
  userReactions,
  mine = false,
  onPress,
  onLongPress,
  children,
}: ReactionChipsProps) {
  const press = useTapUnlessLongPress(onPress, onLongPress);
  // With reduced motion nothing is spread into the animated view, so chips appear, move and go at
  // once.
  const motion = useReducedMotion() ? undefined : MOTION;
  const chips = activeReactions(reactions, order);
  // The children are dropped as well. `BubbleFoot` puts the time in here only if `hasReactions` is
  // set, which therefore has to agree with `activeReactions`.
  if (!chips.length) return null;
  // Chips that are there when the row mounts don't fade in, and they don't fade out when the whole
  // row goes. Those that come or go later do.
  return (
    <LayoutAnimationConfig skipEntering skipExiting>
      <View style={styles.row}>
        {chips.map((reaction) => (
          <Animated.View key={reaction.key} {...motion}>
            <Chip
              reaction={reaction}
              isOwn={userReactions.includes(reaction.key)}
              mine={mine}
              {...press}
            />
          </Animated.View>
        ))}
        {children}
      </View>
    </LayoutAnimationConfig>
  );
}

interface ChipProps extends Pick<ReactionChipsProps, 'onPress' | 'onLongPress'> {
  mine: boolean;
  /**
   * Taken from the return type, so a chip follows changes in what `activeReactions` gives.
   */
  reaction: ReturnType<typeof activeReactions>[number];
  isOwn: boolean;
}

function Chip({ reaction, isOwn, mine, onPress, onLongPress }: ChipProps) {
  const { key, emoji, label, count } = reaction;
  const { color } = useTheme();
  // The emoji and the count differ in size, 16 and 14, and share one line height to stay level. It
  // is rounded to whole units: a factor of 1.33 gives 26.6, so 27.
  const lineHeight = Math.round(LINE_HEIGHT * useTextScaleFactor());
  const ink = inkOf(mine);
  const style = [styles.chip, { backgroundColor: isOwn ? color.accentSoft : color.chip }];
  const content = (
    <>
      <Text size={16} style={{ lineHeight }}>
        {emoji}
      </Text>
      <Text size={14} weight="medium" color={isOwn ? ink.accent : ink.text} style={{ lineHeight }}>
        {count}
      </Text>
    </>
  );
  // Chips that can't be pressed get neither the button role nor the hints about tapping.
  if (!onPress) return <View style={style}>{content}</View>;

  // Read out as one label. For an own reaction with a count of 3 it ends the first sentence with
  // «3, ваша» and offers «убрать».
  const hints = [
    `Реакция «${label}»: ${count}${isOwn ? ', ваша' : ''}`,
    `Тап — ${isOwn ? 'убрать' : 'поставить'}, удержание — кто поставил`,
  ];
  // `onLongPress` stays undefined when there is none, instead of becoming a function that calls
  // nothing.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityState={{ selected: isOwn }}
      accessibilityLabel={hints.join('. ')}
      hitSlop={{ top: 6, bottom: 6 }}
      onPress={() => onPress(key)}
      onLongPress={onLongPress && (() => onLongPress(key))}
      style={({ pressed }) => [style, pressed && styles.pressed]}
    >
      {content}
    </Pressable>
  );
}

/**
 * Declared below its use, which works because `Chip` reads it only when rendering, after the
 * module has loaded.
 */
const LINE_HEIGHT = 20;
const { space, radius } = theme;

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: space.xs,
    marginTop: space.xs,
  },
  chip: {
    flexDirection: 'row',
    gap: space.xs,
    paddingHorizontal: space.sm,
    paddingVertical: 3,
    borderRadius: radius.sm,
  },
  pressed: { opacity: 0.6 },
});
