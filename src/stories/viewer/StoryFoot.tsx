import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useKeyboardProgress, useKeyboardShift } from '@/platform/typing/keyboardMotion';
import { useWindowSize } from '@/platform/windowSize';
import { theme } from '@/ui/theme';

import { STORY_CARD } from './cardLayout';
import type { StoryStage } from './stage';

interface StoryFootProps {
  stage: StoryStage;
  /** There is no story that could be answered. */
  isIdle: boolean;
  children: ReactNode;
}

/** At the window's lower edge, or just below the card. It goes up with the keyboard. */
export function StoryFoot({ stage, isIdle, children }: StoryFootProps) {
  const { isCard, cardLeft, cardTop, cardW, cardH } = stage;
  const { height } = useWindowSize();
  const { left, right, bottom } = useSafeAreaInsets();
  const shift = useKeyboardShift();
  const progress = useKeyboardProgress();
  const top = cardTop + cardH;
  const below = isCard ? height - top - STORY_CARD.bottomGutter : 0;

  const place = isCard
    ? { left: cardLeft, width: cardW, top: top + theme.space.sm }
    : {
        left: 0,
        right: 0,
        bottom: 0,
        paddingLeft: theme.space.md + left,
        paddingRight: theme.space.md + right,
        paddingBottom: theme.space.sm + bottom,
      };
  const rising = useAnimatedStyle(() => {
    // The keyboard covers the system's bar, from which the foot keeps away.
    const covered = isCard ? below : bottom * progress.get();
    return { transform: [{ translateY: Math.min(0, shift.get() + covered) }] };
  });
  return (
    <Animated.View style={[styles.foot, place, rising]}>
      {!isCard && <LinearGradient colors={SHADE} style={[styles.shade, { height: height / 3 }]} />}
      {/* In a browser, an animated view would stay deaf for good. */}
      <View style={[styles.content, isIdle && styles.idle]}>{children}</View>
    </Animated.View>
  );
}

const SHADE = ['transparent', theme.color.scrim] as const;

const styles = StyleSheet.create({
  foot: { position: 'absolute', pointerEvents: 'box-none' },
  content: { gap: theme.space.md, pointerEvents: 'box-none' },
  idle: { pointerEvents: 'none' },
  shade: { position: 'absolute', left: 0, right: 0, bottom: 0, pointerEvents: 'none' },
});
