/*
 * Draws a round mark, an outline while unchecked and an accent-coloured disc with a check icon
 * once checked; it takes no presses itself, so the row around it has to handle them.
 */
import { StyleSheet, View } from 'react-native';

import { Icon } from '@/ui/controls';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

/** At the end of a row that can be chosen. */
export function CheckCircle({ checked }: { checked: boolean }) {
  const styles = useThemedStyles(createStyles);
  // The label names both states, because an empty circle has no text to be read out.
  return (
    <View
      role="img"
      accessibilityLabel={checked ? 'Выбрано' : 'Не выбрано'}
      style={[styles.circle, checked && styles.checked]}
    >
      {checked && <Icon name="check" size={15} color="onAccent" />}
    </View>
  );
}

const createStyles = ({ color, radius }: ThemeTokens) =>
  StyleSheet.create({
    circle: {
      width: 24,
      height: 24,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.full,
      borderWidth: 1.5,
      borderColor: color.textMuted,
    },
    checked: { borderColor: color.accent, backgroundColor: color.accent },
  });
