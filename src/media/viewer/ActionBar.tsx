/*
 * Draws a row of buttons, one for each action it is given, in the order given. ActionBar looks up
 * the label and icon of an action in a table and hands them to ActionButton, which knows nothing
 * of kinds. Neither keeps state of its own: the owner says through `busy` what is running, and
 * hears of presses through `onPress`.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Ionicon, type IoniconName } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useTheme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

import type { ActionKind } from './useMediaActions';

/**
 * Keyed by ActionKind, so a new kind doesn't compile until it has a label and an icon here.
 */
const ACTIONS: Record<ActionKind, { label: string; icon: IoniconName }> = {
  copy: { label: 'Копировать', icon: 'copy-outline' },
  save: { label: 'Сохранить', icon: 'download-outline' },
  share: { label: 'Поделиться', icon: 'share-outline' },
  saveAll: { label: 'Сохранить все', icon: 'albums-outline' },
};

interface ActionBarProps {
  /**
   * Each kind at most once, as it serves as the React key.
   */
  actions: readonly ActionKind[];
  /**
   * Only this action's button is disabled and shows a spinner. The others still take presses, so
   * whoever handles them has to turn them down during a run, as `run` of useMediaActions does.
   */
  busy: ActionKind | null;
  onPress: (action: ActionKind) => void;
}

export function ActionBar({ actions, busy, onPress }: ActionBarProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.bar}>
      {actions.map((action) => (
        <ActionButton
          key={action}
          {...ACTIONS[action]}
          isBusy={busy === action}
          onPress={() => onPress(action)}
        />
      ))}
    </View>
  );
}

interface ActionButtonProps {
  icon: IoniconName;
  label: string;
  isBusy: boolean;
  onPress: () => void;
}

function ActionButton({ icon, label, isBusy, onPress }: ActionButtonProps) {
  const { color } = useTheme();
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      role="button"
      accessibilityLabel={label}
      hitSlop={8}
      disabled={isBusy}
      onPress={onPress}
      style={({ pressed }) => [styles.button, pressed && styles.pressed]}
    >
      <View style={styles.plate}>
        {isBusy ? (
          <ActivityIndicator size="small" color={color.onMedia} />
        ) : (
          <Ionicon name={icon} size={22} color="onMedia" />
        )}
      </View>
      <Text
        weight="medium"
        color="onMedia"
        numberOfLines={2}
        allowFontScaling={false}
        style={styles.label}
      >
        {label}
      </Text>
    </Pressable>
  );
}

/**
 * The spinner and the icon share a plate of this fixed size, so the label below stays put when one
 * replaces the other.
 */
const PLATE = 44;

/**
 * Four buttons of 92 need 368 and three gaps, more than a window 360 wide has; flexShrink lets
 * them give way there.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    bar: {
      flexDirection: 'row',
      justifyContent: 'center',
      alignItems: 'flex-start',
      columnGap: space.sm,
    },
    button: { width: 92, flexShrink: 1, alignItems: 'center', gap: space.xs },
    pressed: { opacity: 0.6 },
    plate: {
      width: PLATE,
      height: PLATE,
      borderRadius: radius.full,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: color.scrimControl,
    },
    // At the largest text size words would break in the middle.
    label: { fontSize: 12, textAlign: 'center' },
  });
