/*
 * Offers two buttons of which at most one is selected. It keeps no state: the parent passes the
 * current value in and gets the next one through onChange, with undefined for no choice.
 */
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

/**
 * The values are the letters that the profile form holds and sends; only the labels are meant for
 * the user.
 */
const CHOICES = [
  { value: 't', label: 'Муж.' },
  { value: 'f', label: 'Жен.' },
] as const;

interface SexChoiceProps {
  isMale?: 't' | 'f';
  onChange: (isMale?: 't' | 'f') => void;
}

/** A second press takes the choice back. */
export function SexChoice({ isMale, onChange }: SexChoiceProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.choices}>
      {CHOICES.map(({ value, label }) => {
        // While isMale is undefined, neither button matches. With 't' selected, pressing the first
        // button reports undefined and pressing the second reports 'f'.
        const isSelected = value === isMale;
        return (
          <Pressable
            key={value}
            role="button"
            aria-selected={isSelected}
            aria-pressed={isSelected}
            onPress={() => onChange(isSelected ? undefined : value)}
            style={({ pressed }) => [
              styles.choice,
              isSelected && styles.selected,
              pressed && styles.pressed,
            ]}
          >
            <Text
              weight={isSelected ? 'semibold' : 'regular'}
              color={isSelected ? 'accent' : 'ink'}
            >
              {label}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * The order in the style array matters: selected comes after choice, so its background replaces
 * the plain one.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    choices: { flexDirection: 'row', justifyContent: 'flex-end', gap: space.sm },
    choice: {
      minHeight: 36,
      justifyContent: 'center',
      paddingHorizontal: space.md,
      borderRadius: radius.sm,
      backgroundColor: color.overlay,
    },
    selected: { backgroundColor: color.accentSoft },
    pressed: { opacity: 0.6 },
  });
