/*
 * Renders a search input with a magnifier before it and, once there is text, a clear button after
 * it. The text lives with the caller: an edit goes out through the change callback and stays only
 * if it comes back as the value. Clearing takes the same path with an empty string, so the caller
 * needs no separate handling for it.
 */
import '@/platform/phoneFont';

import type { Ref } from 'react';
import { StyleSheet, TextInput, View, type TextStyle } from 'react-native';

import { SEARCH_QUERY_MAX } from '@/lib/fieldLimits';
import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { useMaxFontMultiplier, useTypeScale } from '@/ui/text';
import { useTheme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

interface SearchFieldProps {
  /**
   * Goes to the TextInput itself, so that a caller can focus or blur it.
   */
  ref?: Ref<TextInput>;
  value: string;
  onChangeText: (text: string) => void;
  /**
   * Doubles as the accessibility label, so it has to name the field even while text hides it.
   */
  placeholder: string;
}

export function SearchField({ ref, value, onChangeText, placeholder }: SearchFieldProps) {
  // The scheme is for the system keyboard, which would otherwise follow the device and not the
  // theme of the app.
  const { color, scheme } = useTheme();
  const styles = useThemedStyles(createStyles);
  const { preview } = useTypeScale();
  // Limits how far the system's font size setting can enlarge the text.
  const maxMultiplier = useMaxFontMultiplier();
  // The clear button depends on the trimmed text: two spaces alone don't bring it up, though the
  // value isn't empty.
  return (
    <View style={styles.field}>
      <Icon name="search" size={18} color="textMuted" />
      <TextInput
        ref={ref}
        role="searchbox"
        accessibilityLabel={placeholder}
        value={value}
        onChangeText={onChangeText}
        placeholder={placeholder}
        placeholderTextColor={color.textMuted}
        selectionColor={color.accent}
        keyboardAppearance={scheme}
        returnKeyType="search"
        autoCapitalize="none"
        autoCorrect={false}
        maxLength={SEARCH_QUERY_MAX}
        maxFontSizeMultiplier={maxMultiplier}
        style={[styles.input, WHOLE_LETTERS, { fontSize: preview }]}
      />
      {value.trim() !== '' && (
        <Pressable
          role="button"
          accessibilityLabel="Очистить поиск"
          hitSlop={8}
          onPress={() => onChangeText('')}
          style={styles.clear}
        >
          <Icon name="x" size={18} color="textMuted" />
        </Pressable>
      )}
    </View>
  );
}

/** Browsers cut a placeholder off in the middle of a letter otherwise. */
const WHOLE_LETTERS = { textOverflow: 'ellipsis' } as TextStyle;

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    field: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.sm,
      minHeight: 40,
      marginHorizontal: space.lg,
      marginVertical: space.sm,
      paddingHorizontal: space.md,
      borderRadius: radius.md,
      backgroundColor: color.chip,
    },
    input: {
      flex: 1,
      alignSelf: 'stretch',
      // Else the browser gives it the width of twenty letters, whatever room there is.
      minWidth: 0,
      paddingVertical: 0,
      color: color.ink,
      // The cursor shows the focus; a browser's own outline has no width to take away.
      outlineStyle: 'solid',
      outlineWidth: 0,
    },
    clear: { justifyContent: 'center', alignItems: 'center' },
  });
