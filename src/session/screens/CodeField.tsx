/*
 * Draws a confirmation code as a row of boxes while a single transparent input on top of them does
 * the typing. The parent owns the value: each change is cleaned, handed up and comes back as
 * `value`, from which the boxes are drawn. Only the focus is kept here, for the look of the box
 * that is next.
 */
import { useRef, useState } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';

import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { useFieldFocus } from './useFieldFocus';

/**
 * `CodeScreen` sends the code off as soon as it has this many digits, so the boxes and the sending
 * change together.
 */
export const CODE_LENGTH = 4;

interface CodeFieldProps {
  value: string;
  onChangeText: (code: string) => void;
}

/** Boxes that show the digits, beneath the unseen field that takes them. */
export function CodeField({ value, onChangeText }: CodeFieldProps) {
  const styles = useThemedStyles(createStyles);
  const field = useRef<TextInput>(null);
  // Adds a ring to the next box. With '12' typed that is the box at place 2; with four digits no
  // place equals the length, and no box is marked.
  const [focused, setFocused] = useState(false);
  useFieldFocus(field);
  // The input comes last and covers the row, so it takes the taps. It sets no `maxLength`: a
  // pasted '12-34' is stripped of its dash first and cut after that, which leaves '1234'.
  return (
    <View style={styles.row}>
      {Array.from({ length: CODE_LENGTH }, (_, place) => (
        <View
          key={place}
          aria-hidden
          style={[
            styles.box,
            place === value.length && styles.next,
            place === value.length && focused && styles.focused,
          ]}
        >
          <Text size={28} weight="semibold">
            {value[place]}
          </Text>
        </View>
      ))}
      <TextInput
        ref={field}
        value={value}
        onChangeText={(text) => onChangeText(text.replace(/\D/g, '').slice(0, CODE_LENGTH))}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        accessibilityLabel="Код подтверждения"
        keyboardType="number-pad"
        autoComplete="one-time-code"
        caretHidden
        style={styles.field}
      />
    </View>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    row: { flexDirection: 'row', justifyContent: 'center', gap: space.md },
    box: {
      width: 60,
      height: 68,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderColor: color.border,
      borderRadius: radius.md,
      backgroundColor: color.surface,
    },
    next: { borderColor: color.accent },
    focused: { boxShadow: `0 0 0 3px ${color.accentSoft}` },
    field: {
      position: 'absolute',
      inset: 0,
      opacity: 0,
      // So narrow that a tap always lands behind the last digit, where the next one belongs.
      fontSize: 1,
    },
  });
