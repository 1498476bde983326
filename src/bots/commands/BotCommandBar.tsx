/*
 * Draws a row with a single chip that hands its press straight to the caller through onPress. It
 * keeps no state and knows no commands, so what opens is up to whoever places it.
 */
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

/** Opens a bot's commands. */
export function BotCommandBar({ onPress }: { onPress: () => void }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.bar}>
      <Pressable
        role="button"
        accessibilityLabel="Команды бота"
        onPress={onPress}
        style={({ pressed }) => [styles.chip, pressed && styles.pressed]}
      >
        <Icon name="slash" size={16} color="accent" />
        <Text variant="caption" weight="medium" color="accent">
          Команды
        </Text>
      </Pressable>
    </View>
  );
}

/**
 * Takes the theme's tokens as an argument, so colours and spacing follow whatever theme
 * useThemedStyles passes in. The minimum height of 44 keeps the chip easy to hit although its
 * caption is small.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    bar: {
      flexDirection: 'row',
      paddingHorizontal: space.md,
      paddingTop: space.sm,
      paddingBottom: space.xs,
    },
    chip: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.xs,
      minHeight: 44,
      paddingHorizontal: space.lg,
      borderRadius: radius.full,
      backgroundColor: color.chip,
    },
    pressed: { opacity: 0.7 },
  });
