import { memo, useSyncExternalStore } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { useLateNotice } from '@/bubble/menu/useLateNotice';
import type { InlineKeyboard } from '@/messages/types';
import { Pressable } from '@/platform/Pressable';
import { useAppDispatch } from '@/store/hooks';
import { Text } from '@/ui/text';
import { useTheme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { normalizeInlineKeyboard } from './keyboard';
import { inFlightButton, subscribeFlight, type ButtonPosition, pressButton } from './pressButton';

/** Rows with more buttons than this have none to spare for margins. */
const ROOMY = 5;

interface MessageInlineKeyboardProps {
  keyboard: InlineKeyboard;
  messageId: number;
  /** It stands on the side of its bubble. */
  mine: boolean;
}

/** The buttons that a bot hung under its message. */
export const MessageInlineKeyboard = memo(function MessageInlineKeyboard({
  keyboard,
  messageId,
  mine,
}: MessageInlineKeyboardProps) {
  const styles = useThemedStyles(createStyles);
  const dispatch = useAppDispatch();
  const tell = useLateNotice();
  const waiting = useSyncExternalStore(subscribeFlight, () => inFlightButton(messageId));
  const rows = normalizeInlineKeyboard(keyboard);
  if (!rows.length) return null;

  const press = async (callbackData: string, position: ButtonPosition) => {
    const notice = await dispatch(pressButton(messageId, callbackData, position));
    return notice === null ? null : ([notice, ''] as const);
  };
  return (
    <View style={styles.line}>
      {/* A tap beside its buttons, or on one that waits, isn't meant for the message. */}
      <View
        role="menu"
        onStartShouldSetResponder={() => true}
        style={[styles.keyboard, mine && styles.mine]}
      >
        {rows.map((buttons, row) => (
          <View key={row} style={[styles.row, buttons.length > ROOMY && styles.dense]}>
            {buttons.map((button, col) => (
              <KeyboardButton
                key={col}
                text={button.text}
                isDense={buttons.length > ROOMY}
                isDisabled={!!waiting}
                isBusy={waiting?.row === row && waiting.col === col}
                onPress={() => void tell(press(button.callbackData, { row, col }))}
              />
            ))}
          </View>
        ))}
      </View>
    </View>
  );
});

interface KeyboardButtonProps {
  text: string;
  /** Every point counts for a week's days, or for a chessboard. */
  isDense: boolean;
  isDisabled: boolean;
  /** It was pressed, and the bot hasn't answered yet. */
  isBusy: boolean;
  onPress: () => void;
}

function KeyboardButton({ text, isDense, isDisabled, isBusy, onPress }: KeyboardButtonProps) {
  const styles = useThemedStyles(createStyles);
  const { color } = useTheme();
  return (
    <Pressable
      role="button"
      accessibilityLabel={text}
      aria-busy={isBusy}
      disabled={isDisabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        isDense && styles.narrow,
        pressed && styles.pressed,
        isDisabled && !isBusy && styles.waiting,
      ]}
    >
      {/* It keeps its room, or the messages above would move. */}
      <Text
        weight="medium"
        color="accent"
        numberOfLines={2}
        android_hyphenationFrequency="normal"
        style={[styles.label, isBusy && styles.hidden]}
      >
        {text}
      </Text>
      {isBusy && (
        <ActivityIndicator size="small" color={color.accent} style={StyleSheet.absoluteFill} />
      )}
    </Pressable>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    // In line with the bubbles, and as wide as the widest.
    line: { paddingHorizontal: space.sm + 2, marginTop: 2, marginBottom: space.xs },
    keyboard: { width: '80%', maxWidth: 400, gap: space.xs },
    mine: { alignSelf: 'flex-end' },
    row: { flexDirection: 'row', gap: space.xs },
    dense: { gap: 2 },
    button: {
      flex: 1,
      minHeight: 44,
      alignItems: 'center',
      justifyContent: 'center',
      padding: space.xs,
      borderRadius: radius.md,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: color.border,
      backgroundColor: color.surface,
    },
    narrow: { paddingHorizontal: 0 },
    pressed: { backgroundColor: color.accentSoft },
    waiting: { opacity: 0.5 },
    label: { textAlign: 'center' },
    hidden: { opacity: 0 },
  });
