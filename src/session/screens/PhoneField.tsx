/*
 * Shows a phone number that the parent owns as text, and hands each edit back already formatted.
 * Formatting can add or drop characters before the caret, so the new caret position is worked out
 * during the change and applied after the render.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, type TextInput } from 'react-native';

import { caretAfter, placeCaret } from '@/platform/typing/caret';
import { FormField } from '@/ui/controls/FormField';

import { formatAsYouType, formattedCaret } from '../phoneNumber';
import { useFieldFocus } from './useFieldFocus';

interface PhoneFieldProps {
  value: string;
  onChangeText: (text: string) => void;
  onSubmit: () => void;
}

/** Formats the number while it is typed and keeps the caret at the digit where it was. */
export function PhoneField({ value, onChangeText, onSubmit }: PhoneFieldProps) {
  const field = useRef<TextInput>(null);
  // A fresh object for each edit, not a bare number: the effect then runs again even when the
  // position is the same as before.
  const [caret, setCaret] = useState<{ position: number } | null>(null);
  useFieldFocus(field);
  useLayoutEffect(() => {
    // A layout effect runs once the formatted value is rendered but before the screen is painted,
    // so the caret isn't seen to jump.
    if (caret) placeCaret(field.current, caret.position);
  }, [caret]);

  return (
    <FormField
      ref={field}
      value={value}
      onChange={(event) => {
        // The raw text after the keystroke; `value` still holds the previous formatted text.
        const typed = event.nativeEvent.text;
        const formatted = formatAsYouType(typed);
        const position = formattedCaret(typed, caretAfter(event), formatted);
        // At the end it stays by itself.
        setCaret(position < formatted.length ? { position } : null);
        onChangeText(formatted);
      }}
      onSubmitEditing={onSubmit}
      placeholder="+7 900 123-45-67"
      accessibilityLabel="Номер телефона"
      keyboardType="phone-pad"
      autoComplete="tel"
      returnKeyType="next"
      style={styles.field}
    />
  );
}

const styles = StyleSheet.create({ field: { textAlign: 'center' } });
