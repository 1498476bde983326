/*
 * Renders the choice of colour theme as three equal segments in one line. The mode in force and
 * its setter come from `useThemeMode`; a press passes the segment's mode on, and the accent fill
 * follows from the hook's value, not from local state.
 */
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Text, useTextScaleFactor } from '@/ui/text';
import { useThemedStyles, useThemeMode, type ThemeMode, type ThemeTokens } from '@/ui/theme';

const MODES: { mode: ThemeMode; label: string }[] = [
  { mode: 'system', label: 'Системная' },
  { mode: 'light', label: 'Светлая' },
  { mode: 'dark', label: 'Тёмная' },
];

const LABEL_SIZE = 14;
/** The longest label just fits a third of the card on a narrow phone. */
const MAX_LABEL_SIZE = 16;

export function ThemeModes() {
  const styles = useThemedStyles(createStyles);
  // The cap shrinks as the scale factor grows. At factor 1 the size is min(14, 16) = 14; at 1.25
  // it is 16 / 1.25 = 12.8, which the factor brings back to 16.
  const size = Math.min(LABEL_SIZE, MAX_LABEL_SIZE / useTextScaleFactor());
  const { mode: chosen, setMode } = useThemeMode();
  return (
    <View role="radiogroup" style={styles.segments}>
      {MODES.map(({ mode, label }) => {
        // Decides the fill before `pressed` is looked at, so the chosen segment keeps its accent
        // under a finger.
        const isChosen = mode === chosen;
        return (
          <Pressable
            key={mode}
            role="radio"
            aria-checked={isChosen}
            onPress={() => setMode(mode)}
            style={({ pressed }) => [
              styles.segment,
              isChosen ? styles.chosen : pressed && styles.pressed,
            ]}
          >
            <Text
              size={size}
              weight="medium"
              color={isChosen ? 'onAccent' : 'ink'}
              numberOfLines={1}
              adjustsFontSizeToFit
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
 * Segments lie `space.xs` inside the container, hence a corner radius smaller by the same amount.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    segments: { flexDirection: 'row', padding: space.xs },
    segment: {
      flex: 1,
      minHeight: 44,
      paddingHorizontal: space.xs,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.pill - space.xs,
    },
    chosen: { backgroundColor: color.accent },
    pressed: { backgroundColor: color.overlay },
  });
