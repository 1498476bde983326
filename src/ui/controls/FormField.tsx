import '@/platform/phoneFont';

import { useState, type Ref } from 'react';
import { StyleSheet, TextInput, type TextInputProps, type TextStyle } from 'react-native';

import { useMaxFontMultiplier, useTypeScale } from '../text';
import { useTheme, useThemedStyles, type ThemeTokens } from '../theme';

export interface FormFieldProps extends TextInputProps {
  ref?: Ref<TextInput>;
}

/** For names and addresses, which no keyboard should improve. */
export const AS_TYPED = {
  autoCapitalize: 'none',
  autoCorrect: false,
  autoComplete: 'off',
  spellCheck: false,
} as const;

/** A text field on a form of its own: one line, framed, with its placeholder as its name. */
export function FormField({ style, onFocus, onBlur, onChangeText, ...props }: FormFieldProps) {
  const { color } = useTheme();
  const styles = useThemedStyles(createStyles);
  const { body } = useTypeScale();
  const maxMultiplier = useMaxFontMultiplier();
  const [focused, setFocused] = useState(false);
  const [typedLength, setTypedLength] = useState(0);
  const maxLength = useMaxLength(props, typedLength);
  return (
    <TextInput
      accessibilityLabel={props.placeholder}
      placeholderTextColor={color.textMuted}
      selectionColor={color.accent}
      maxFontSizeMultiplier={maxMultiplier}
      // The keyboard stays until somebody puts it away. The browser knows only this name for it.
      blurOnSubmit={false}
      {...props}
      maxLength={maxLength}
      onChangeText={(text) => {
        setTypedLength(text.length);
        onChangeText?.(text);
      }}
      onFocus={(event) => {
        setFocused(true);
        onFocus?.(event);
      }}
      onBlur={(event) => {
        setFocused(false);
        onBlur?.(event);
      }}
      style={[
        styles.field,
        { fontSize: body },
        focused && styles.focused,
        props.multiline && GROWS,
        style,
      ]}
    />
  );
}

/**
 * Typing stops at the limit, in a browser only once a word is composed. What has come from elsewhere may be longer,
 * and can be changed all the same.
 */
const useMaxLength = (
  { value = '', maxLength = Infinity }: TextInputProps,
  typedLength: number,
) => {
  const [longest, setLongest] = useState(0);
  const limit = Math.max(longest, maxLength);
  if (value.length > Math.max(limit, typedLength)) setLongest(value.length);
  return limit === Infinity ? undefined : limit;
};

/** With its text, which a browser's field wouldn't do otherwise. */
const GROWS = { fieldSizing: 'content' } as TextStyle;

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    field: {
      minHeight: 52,
      paddingHorizontal: space.lg,
      paddingVertical: space.sm,
      borderWidth: 1,
      borderColor: color.border,
      borderRadius: radius.md,
      backgroundColor: color.surface,
      color: color.ink,
      // The frame shows the focus; a browser's own outline has no width to take away.
      outlineStyle: 'solid',
      outlineWidth: 0,
    },
    focused: { borderColor: color.accent, boxShadow: `0 0 0 3px ${color.accentSoft}` },
  });
