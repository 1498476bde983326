/*
 * Cuts tall content to a given height and offers a button that opens and closes it. The inner view
 * reports its natural height on layout; `clampState` turns that, the limit and the expanded flag
 * into whether to cut and whether to show the button. Each new measurement renders again, so
 * content that grows or shrinks later is judged anew.
 */
import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import { Text } from '../text';
import { useThemedStyles, type ThemeTokens } from '../theme';
import { clampState, snapToLines } from './clamp';

interface ExpandableProps {
  children: ReactNode;
  collapsedHeight?: number;
  /**
   * Goes to `snapToLines` together with the collapsed height, to settle where the cut falls.
   */
  lineHeight?: number;
  moreLabel?: string;
  lessLabel?: string;
}

export function Expandable({
  children,
  collapsedHeight = 120,
  lineHeight,
  moreLabel = 'ещё',
  lessLabel = 'свернуть',
}: ExpandableProps) {
  const styles = useThemedStyles(createStyles);
  // Null until the first layout, as the height can't be known before the content has been drawn
  // once.
  const [natural, setNatural] = useState<number | null>(null);
  const [expanded, setExpanded] = useState(false);
  const height = snapToLines(collapsedHeight, lineHeight);
  // Two separate answers: expanded content is no longer cut, yet still needs the button to close
  // it.
  const { clamped, toggle } = clampState(natural, height, expanded);

  return (
    <View>
      <View style={[styles.clip, clamped && { height }]}>
        <View
          onLayout={({ nativeEvent }) => setNatural(nativeEvent.layout.height)}
          style={clamped && styles.whole}
        >
          {children}
        </View>
      </View>
      {toggle && (
        <Pressable
          role="button"
          hitSlop={8}
          onPress={() => setExpanded(!expanded)}
          style={({ pressed }) => [styles.toggle, pressed && styles.pressed]}
        >
          <Text variant="caption" weight="medium" color="accent">
            {expanded ? lessLabel : moreLabel}
          </Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * While cut, the inner view is taken out of the flow and gives its parent no height, which is why
 * `clip` then gets an explicit one. Uncut, the content sets the height itself.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    clip: { overflow: 'hidden' },
    // Otherwise a phone would give it the cut height, and nobody could tell when it needs no cut any more.
    whole: { position: 'absolute', top: 0, start: 0, end: 0 },
    toggle: {
      alignSelf: 'flex-start',
      marginTop: space.xs,
      // The text lines up with the content, the press highlight reaches beyond it.
      marginStart: -space.sm,
      paddingVertical: space.xs,
      paddingHorizontal: space.sm,
      borderRadius: radius.full,
    },
    pressed: { backgroundColor: color.overlay },
  });
