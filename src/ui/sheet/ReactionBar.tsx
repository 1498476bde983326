/*
 * Draws a row of emoji buttons, or nothing when there are no reactions to offer. What is selected
 * and whether the limit is reached come with the request; the bar keeps no state of its own. A
 * press goes through `host.choose`, which first starts to close the sheet and then calls `onReact`
 * with the key, so a second press during the closing has no effect.
 */
import {
  StyleSheet,
  View,
  type LayoutChangeEvent,
  type StyleProp,
  type ViewStyle,
} from 'react-native';

import { Pressable } from '@/platform/Pressable';

import { Text } from '../text';
import { useThemedStyles, type ThemeTokens } from '../theme';
import type { ChoiceHost } from './host';
import type { SheetReactions } from './types';

/**
 * The bar's corner radius is derived from it too: half an item plus the padding, so that the ends
 * of a single row curve around the outer circles.
 */
const ITEM_SIZE = 40;

interface ReactionBarProps {
  reactions?: SheetReactions;
  host: ChoiceHost;
  style?: StyleProp<ViewStyle>;
  onLayout?: (event: LayoutChangeEvent) => void;
}

export function ReactionBar({ reactions, host, style, onLayout }: ReactionBarProps) {
  const styles = useThemedStyles(createStyles);
  // Covers a missing `reactions` as well as an empty list. The hook has to stay above this return,
  // because React needs the same hooks on each render.
  if (!reactions?.items.length) return null;
  const { items, active = [], limitReached = false, onReact } = reactions;
  return (
    <View id="zl-action-bar" style={[styles.bar, style]} onLayout={onLayout}>
      {items.map(({ key, emoji, label }) => {
        const selected = active.includes(key);
        // At the limit, what is already active can still be pressed. With a and b active and
        // `limitReached` set, c is disabled, but a press on a still reaches `onReact`.
        const disabled = limitReached && !selected;
        return (
          <Pressable
            key={key}
            role="button"
            accessibilityLabel={disabled ? `${label} — не больше трёх реакций` : label}
            aria-selected={selected}
            disabled={disabled}
            onPress={() => host.choose(() => onReact(key))}
            style={({ pressed }) => [
              styles.item,
              pressed && styles.pressed,
              selected && styles.selected,
              disabled && styles.disabled,
            ]}
          >
            {/* The circle doesn't grow with the text size, so neither does what is in it. */}
            <Text allowFontScaling={false} style={styles.emoji}>
              {emoji}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    bar: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      // Seven of them fit the narrowest phone.
      gap: space.xs / 2,
      padding: space.xs,
      borderRadius: ITEM_SIZE / 2 + space.xs,
      backgroundColor: color.surface,
    },
    item: {
      width: ITEM_SIZE,
      height: ITEM_SIZE,
      borderRadius: radius.full,
      alignItems: 'center',
      justifyContent: 'center',
    },
    pressed: { backgroundColor: color.overlay },
    selected: { backgroundColor: color.accentSoft },
    disabled: { opacity: 0.35 },
    emoji: { fontSize: 26, lineHeight: 32 },
  });
