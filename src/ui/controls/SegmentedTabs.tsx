/*
 * Draws a horizontally scrolling row of tabs and brings the selected one towards the middle. The
 * selection belongs to the caller: a press only reports the key, and the new one comes back as a
 * prop. Layout events fill refs with the row's width and the tabs' rectangles, which the effect
 * reads when the selection changes; being refs, they cause no render.
 */
import { useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, View, type LayoutRectangle } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import { Text } from '../text';
import { useThemedStyles, type ThemeTokens } from '../theme';

export interface SegmentedTab<Key extends string = string> {
  key: Key;
  label: string;
  disabled?: boolean;
}

interface SegmentedTabsProps<Key extends string = string> {
  tabs: SegmentedTab<Key>[];
  selected?: Key;
  onSelect?: (key: Key) => void;
  accessibilityLabel?: string;
}

export function SegmentedTabs<Key extends string>({
  tabs,
  selected,
  onSelect,
  accessibilityLabel,
}: SegmentedTabsProps<Key>) {
  const styles = useThemedStyles(createStyles);
  const row = useRef<ScrollView>(null);
  const rowWidth = useRef(0);
  // Filed by tab key, so keys must be unique within the row. x counts from the start of the
  // scrolled content, side padding included.
  const places = useRef(new Map<string, LayoutRectangle>());

  // Whoever picks a tab at the edge sees it whole, and what comes after it.
  useEffect(() => {
    // With no selection, or a tab not laid out yet, the row stays where it is.
    const place = selected && places.current.get(selected);
    if (!place) return;
    // Puts the tab's centre at the row's centre: x 300, width 100 and a row of 360 give 300 + (100
    // - 360) / 2 = 170. Near the start the result is negative, as 16 + (80 - 360) / 2 = -124, and
    // becomes 0.
    row.current?.scrollTo({ x: Math.max(0, place.x + (place.width - rowWidth.current) / 2) });
  }, [selected]);

  // Stands after the hooks, which must run in the same order on each render.
  if (tabs.length === 0) return null;
  return (
    <ScrollView
      ref={row}
      onLayout={({ nativeEvent }) => {
        rowWidth.current = nativeEvent.layout.width;
      }}
      horizontal
      showsHorizontalScrollIndicator={false}
      role="tablist"
      accessibilityLabel={accessibilityLabel}
      style={styles.scroll}
      contentContainerStyle={styles.row}
    >
      {tabs.map((tab) => {
        const disabled = tab.disabled ?? false;
        // A disabled tab isn't shown as selected, even if its key is the selected one.
        const isSelected = tab.key === selected && !disabled;
        return (
          <Pressable
            key={tab.key}
            role="tab"
            aria-selected={isSelected}
            accessibilityLabel={tab.label}
            disabled={disabled}
            onLayout={({ nativeEvent }) => places.current.set(tab.key, nativeEvent.layout)}
            onPress={() => onSelect?.(tab.key)}
            style={({ pressed }) => [
              styles.tab,
              isSelected && styles.selected,
              pressed && styles.pressed,
              disabled && styles.disabled,
            ]}
          >
            <Text numberOfLines={1} color={isSelected ? 'ink' : 'textMuted'}>
              {tab.label}
            </Text>
          </Pressable>
        );
      })}
      <View style={styles.end} />
    </ScrollView>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    scroll: { flexGrow: 0 },
    row: { gap: space.xs, paddingHorizontal: space.lg },
    tab: {
      minHeight: 44,
      justifyContent: 'center',
      paddingHorizontal: space.md,
      borderRadius: radius.pill,
    },
    selected: { backgroundColor: color.surface },
    pressed: { backgroundColor: color.overlay },
    disabled: { opacity: 0.4 },
    end: { width: 12 },
  });
