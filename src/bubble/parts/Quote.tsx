/*
 * Sets content apart with a coloured bar on its left. `RepliedTo` fills it with a name and one
 * line of preview, and forwards put their own content in it.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Text } from '@/ui/text';
import { theme, useTheme } from '@/ui/theme';

import { inkOf } from '../ink';

interface QuoteProps {
  mine: boolean;
  onPress?: () => void;
  children: ReactNode;
}

/** Somebody else's words within a message, with a bar beside them. */
export function Quote({ mine, onPress, children }: QuoteProps) {
  const { color } = useTheme();
  const style = [styles.quote, { borderLeftColor: color[inkOf(mine).accent] }];
  // Without a handler it stays a plain view, so it isn't announced as a button and the children
  // keep their own presses.
  if (!onPress) return <View style={style}>{children}</View>;
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={style}>
      {children}
    </Pressable>
  );
}

interface RepliedToProps extends Omit<QuoteProps, 'children'> {
  name: string;
  preview: string;
}

export const RepliedTo = ({ name, preview, ...quote }: RepliedToProps) => (
  <Quote {...quote}>
    <Text variant="caption" weight="bold" color={inkOf(quote.mine).accent} numberOfLines={1}>
      {name}
    </Text>
    <Text variant="caption" color={inkOf(quote.mine).muted} numberOfLines={1}>
      {preview}
    </Text>
  </Quote>
);

/**
 * Used for both the border and `QUOTE_INSET`, so the width that `BubbleHead` takes off for media
 * follows a change here. The left padding has to match `QUOTE_INSET` too.
 */
const BAR = 2;

/** What the bar takes of the width. */
export const QUOTE_INSET = BAR + theme.space.sm;

const styles = StyleSheet.create({
  quote: { borderLeftWidth: BAR, paddingLeft: theme.space.sm, gap: 2 },
});
