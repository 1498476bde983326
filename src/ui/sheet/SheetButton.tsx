/*
 * Draws one button of a sheet in one of three looks, chosen from the button's own data. It doesn't
 * call `button.onPress` itself: a press goes to the separate `onPress` prop, where `SheetBody`
 * passes a callback through `host.choose`, so that the sheet starts to close before the action
 * runs. The chosen look decides both the container's style and the content inside it.
 */
import { StyleSheet } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import { Icon } from '../controls/Icon';
import { Text } from '../text';
import { useThemedStyles, type ThemeTokens } from '../theme';
import type { ActionSheetButton } from './types';

interface SheetButtonProps {
  button: ActionSheetButton;
  onPress: () => void;
}

/** A menu row with an icon, a card with a second line, or a plain label. */
export function SheetButton({ button, onPress }: SheetButtonProps) {
  const styles = useThemedStyles(createStyles);
  const { text, icon, description } = button;
  const danger = button.style === 'destructive';
  const cancel = button.style === 'cancel';
  // Cancel wins over an icon, and an icon over a description: a button with both becomes a row,
  // and its description isn't shown. The value is also a key into the styles, which is why there
  // is an empty `label` style.
  const kind = cancel ? 'label' : icon ? 'row' : description ? 'card' : 'label';

  return (
    <Pressable
      role="button"
      onPress={onPress}
      style={({ pressed }) => [styles.button, styles[kind], pressed && styles.pressed]}
    >
      {kind === 'row' && icon && (
        <>
          <Icon name={icon} size={20} color={danger ? 'danger' : 'ink'} />
          <Text color={danger ? 'danger' : 'ink'} style={styles.rowText}>
            {text}
          </Text>
        </>
      )}
      {kind === 'card' && (
        <>
          <Text weight="medium" color={danger ? 'danger' : 'accent'}>
            {text}
          </Text>
          <Text variant="caption" muted>
            {description}
          </Text>
        </>
      )}
      {kind === 'label' && (
        <Text
          weight={cancel ? 'regular' : 'medium'}
          color={cancel ? 'textMuted' : danger ? 'danger' : 'accent'}
          style={styles.labelText}
        >
          {text}
        </Text>
      )}
    </Pressable>
  );
}

/**
 * The style of the kind is applied after `button` and overrides it: a row is at least 44 high
 * instead of 48, while a card and a label keep the 48.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    button: {
      minHeight: 48,
      justifyContent: 'center',
      paddingHorizontal: space.lg,
      paddingVertical: space.sm,
      borderRadius: radius.md,
    },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'flex-start',
      gap: space.md,
      minHeight: 44,
      paddingHorizontal: space.md,
    },
    card: {
      gap: 2,
      paddingVertical: space.md,
      marginTop: space.sm,
      marginHorizontal: space.sm,
      backgroundColor: color.chip,
    },
    label: {},
    pressed: { backgroundColor: color.overlay },
    rowText: { flexShrink: 1 },
    labelText: { textAlign: 'center' },
  });
