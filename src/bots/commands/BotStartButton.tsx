/*
 * Shows a bot's description, if there is one, above a button that starts the conversation. A press
 * goes through start, which passes only the first one on to onStart. The component doesn't hide
 * itself afterwards, so the parent has to take it away.
 */
import { useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { useWindowSize } from '@/platform/windowSize';
import { useBottomSlotPad } from '@/ui/layout/slotPads';
import { Text } from '@/ui/text';
import { theme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

interface BotStartButtonProps {
  /** Called once at most. */
  onStart: () => void;
  description?: string | null;
}

/** Of the window's height. A longer text scrolls, or it would push what stands above it off the screen. */
const ABOUT_SHARE = 0.35;

/** Stands in the composer's place until the conversation with a bot has begun. */
export function BotStartButton({ onStart, description }: BotStartButtonProps) {
  const styles = useThemedStyles(createStyles);
  const paddingBottom = useBottomSlotPad(theme.space.md);
  // In a window 800 high the description gets at most 280.
  const { height } = useWindowSize();
  // A ref changes at once, while state would let a second press through before the next render. It
  // is never set back, so the button stays spent until it is mounted anew.
  const isPressed = useRef(false);
  const start = () => {
    if (isPressed.current) return;
    isPressed.current = true;
    onStart();
  };
  // Null, undefined and blank text all end up falsy here, so no empty scroll area takes up room
  // above the button.
  const about = description?.trim();
  return (
    <View style={[styles.panel, { paddingBottom }]}>
      {!!about && (
        <ScrollView style={[styles.about, { maxHeight: height * ABOUT_SHARE }]}>
          <Text variant="caption" muted style={styles.words}>
            {about}
          </Text>
        </ScrollView>
      )}
      <Pressable
        role="button"
        accessibilityLabel="Запустить бота"
        onPress={start}
        style={({ pressed }) => [styles.button, pressed && styles.pressed]}
      >
        <Text weight="bold" color="onAccent">
          Запустить
        </Text>
      </Pressable>
    </View>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    panel: {
      gap: space.md,
      paddingTop: space.md,
      paddingHorizontal: space.lg,
      backgroundColor: color.surface,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: color.border,
    },
    about: { flexGrow: 0 },
    words: { textAlign: 'center' },
    button: {
      minHeight: 48,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: space.lg,
      borderRadius: radius.md,
      backgroundColor: color.accent,
    },
    pressed: { opacity: 0.8 },
  });
