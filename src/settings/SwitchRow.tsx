/*
 * Draws a settings row with an icon, a label and a switch, pressed as a whole. It keeps no state
 * of its own: a press hands the opposite of `value` to the owner, and the switch moves only when
 * the owner passes the new value back.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Icon, type IconName } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useTheme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { Toggle } from './Toggle';

interface SwitchRowProps {
  icon: IconName;
  label: string;
  value: boolean;
  /**
   * Gets the value wanted, not an event: a press while `value` is true calls it with false.
   */
  onChange: (value: boolean) => void;
  /** The change is under way: presses do nothing. */
  busy?: boolean;
  /** A line above sets the row apart from the one before it. */
  divided?: boolean;
}

/**
 * The `Toggle` only shows the state and gets no handler. The role, the label and the press all
 * belong to the row, and the spinner stands beside the toggle while the row is busy.
 */
export function SwitchRow({ icon, label, value, onChange, busy = false, divided }: SwitchRowProps) {
  const { color } = useTheme();
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      role="switch"
      aria-checked={value}
      aria-busy={busy}
      accessibilityLabel={label}
      disabled={busy}
      onPress={() => onChange(!value)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={styles.tile}>
        <Icon name={icon} size={18} color="accent" />
      </View>
      <View style={[styles.content, divided && styles.divided]}>
        <Text style={styles.label}>{label}</Text>
        {busy && <ActivityIndicator size="small" color={color.textMuted} />}
        <Toggle on={value} />
      </View>
    </Pressable>
  );
}

/**
 * The dividing line belongs to `content`, not to `row`, so it starts after the icon: at `space.lg`
 * + 32 + `space.md` from the leading edge. The height of 56 is a minimum, which lets a long label
 * or larger text stretch the row.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: space.md, paddingStart: space.lg },
    pressed: { backgroundColor: color.overlay },
    tile: {
      width: 32,
      height: 32,
      borderRadius: radius.sm,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: color.accentSoft,
    },
    content: {
      flex: 1,
      minHeight: 56,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      paddingVertical: space.sm,
      paddingEnd: space.lg,
    },
    divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: color.border },
    label: { flex: 1 },
  });
