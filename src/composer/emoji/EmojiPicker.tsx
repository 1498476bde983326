/*
 * Draws a strip of tabs above a scrolling grid with the emoji of the chosen tab. The key of that
 * tab is the state kept here: pressing a tab changes it, and the grid is drawn anew from it. The
 * emoji come from the fixed categories or from the recents handed in, and a pressed one goes out
 * through `onSelect`. Nothing is remembered here, so adding it to the recents is up to the owner.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { ScrollView } from '@/platform/lists/ScrollView';
import { Pressable } from '@/platform/Pressable';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { EMOJI_CATEGORIES } from './categories';

interface EmojiPickerProps {
  /**
   * Drawn in the order given, with the emoji itself as React key, so one that came twice would
   * clash.
   */
  recents: readonly string[];
  onSelect: (emoji: string) => void;
}

/**
 * Cells and fillers have to share this width, or the last row would shift against those above it.
 */
const CELL = 39;
/**
 * The most in a row, not a fixed number: the grid stops at 12 * 39 = 468, while a width of 390
 * holds 10. There, 23 emoji leave 3 in the last row; 7 fillers complete it, and the other 4 wrap
 * into a row without height.
 */
const COLUMNS = 12;
/**
 * Has to differ from the category keys: the grid shows the recents when no category is found under
 * the active key.
 */
const RECENTS = 'recents';
/** As many as can be missing in the last row, which they keep in line with the others. */
const FILLERS = Array.from({ length: COLUMNS - 1 }, (_, i) => i);

/** Takes the place of the keyboard. */
export function EmojiPicker({ recents, onSelect }: EmojiPickerProps) {
  const styles = useThemedStyles(createStyles);
  // The initial value counts on the first render only: recents that arrive later add their tab,
  // but the panel stays on the category it opened with.
  const [active, setActive] = useState(recents.length ? RECENTS : EMOJI_CATEGORIES[0].key);
  const category = EMOJI_CATEGORIES.find(({ key }) => key === active);
  return (
    <View style={styles.panel}>
      <ScrollView
        horizontal
        role="tablist"
        keyboardShouldPersistTaps="always"
        showsHorizontalScrollIndicator={false}
        style={styles.strip}
        contentContainerStyle={styles.tabs}
      >
        {recents.length > 0 && (
          <Tab
            glyph="🕘"
            label="Недавние эмодзи"
            isActive={active === RECENTS}
            onPress={() => setActive(RECENTS)}
          />
        )}
        {EMOJI_CATEGORIES.map(({ key, tab }) => (
          <Tab
            key={key}
            glyph={tab}
            label={`Категория ${key}`}
            isActive={active === key}
            onPress={() => setActive(key)}
          />
        ))}
      </ScrollView>
      <ScrollView
        // Each tab begins at its top.
        key={active}
        keyboardShouldPersistTaps="always"
        contentContainerStyle={styles.grid}
      >
        {(category?.emojis ?? recents).map((emoji) => (
          <Pressable
            key={emoji}
            role="button"
            accessibilityLabel={emoji}
            onPress={() => onSelect(emoji)}
            style={({ pressed }) => [styles.cell, pressed && styles.active]}
          >
            <Text allowFontScaling={false} style={styles.emoji}>
              {emoji}
            </Text>
          </Pressable>
        ))}
        {FILLERS.map((i) => (
          <View key={i} style={styles.filler} />
        ))}
      </ScrollView>
    </View>
  );
}

interface TabProps {
  glyph: string;
  label: string;
  isActive: boolean;
  onPress: () => void;
}

function Tab({ glyph, label, isActive, onPress }: TabProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      role="tab"
      aria-selected={isActive}
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [styles.tab, (isActive || pressed) && styles.active]}
    >
      <Text allowFontScaling={false} style={styles.glyph}>
        {glyph}
      </Text>
    </Pressable>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    panel: {
      height: 260,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: color.border,
    },
    strip: {
      flexGrow: 0,
      flexShrink: 0,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: color.border,
    },
    tabs: {
      flexGrow: 1,
      justifyContent: 'center',
      paddingHorizontal: space.xs,
      paddingVertical: space.xs,
    },
    // All twelve fit on most phones.
    tab: {
      flexGrow: 1,
      minWidth: 33,
      maxWidth: CELL,
      height: 36,
      borderRadius: radius.sm,
      alignItems: 'center',
      justifyContent: 'center',
    },
    // Larger ones wouldn't fit side by side, whatever the size of the texts.
    glyph: { fontSize: 20 },
    emoji: { fontSize: 24 },
    grid: {
      width: '100%',
      maxWidth: COLUMNS * CELL,
      alignSelf: 'center',
      flexDirection: 'row',
      flexWrap: 'wrap',
      justifyContent: 'center',
      paddingVertical: space.xs,
    },
    cell: {
      width: CELL,
      height: CELL,
      borderRadius: radius.sm,
      alignItems: 'center',
      justifyContent: 'center',
    },
    filler: { width: CELL },
    active: { backgroundColor: color.overlay },
  });
