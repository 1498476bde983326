/*
 * Draws one round call button from a ControlSpec. Its look is built from layers in which later
 * styles win: the plain disc, then lit or tone, then the focus ring, then the pressed state. Only
 * focus is kept as state here; `active` belongs to the caller.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { showsFocus } from '@/platform/showsFocus';
import { Icon } from '@/ui/controls';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { CONTROL_SIZE, type ControlSpec } from './controls';

type RoundToggleProps = ControlSpec & { onFocus?: () => void };

export function RoundToggle({
  icon,
  label,
  active = false,
  tone,
  onPress,
  onFocus,
}: RoundToggleProps) {
  const styles = useThemedStyles(createStyles);
  const [isFocused, setFocused] = useState(false);
  // A tone wins over `active`: a danger button stays in its own colour, though it is still
  // announced as selected.
  const isLit = active && !tone;
  return (
    <Pressable
      role="button"
      accessibilityLabel={label}
      accessibilityState={{ selected: active }}
      onPress={onPress}
      onFocus={(event) => {
        // The ring depends on the event, but the caller's `onFocus` runs either way.
        setFocused(showsFocus(event));
        onFocus?.();
      }}
      onBlur={() => setFocused(false)}
      style={({ pressed }) => [
        styles.disc,
        isLit && styles.lit,
        tone && styles[tone],
        isFocused && styles.focused,
        pressed && styles.pressed,
      ]}
    >
      {/* As dark as the stage, whatever the theme: the ink of a dark theme is light. */}
      <Icon name={icon} size={22} color={isLit ? 'callTile' : 'onAccent'} />
    </Pressable>
  );
}

/**
 * The transparent border keeps its 2 points of room, so the ring moves nothing when it appears. A
 * new tone needs a style of the same name, because the button looks it up by `styles[tone]`.
 */
const createStyles = ({ color }: ThemeTokens) =>
  StyleSheet.create({
    disc: {
      width: CONTROL_SIZE,
      height: CONTROL_SIZE,
      borderRadius: CONTROL_SIZE / 2,
      borderWidth: 2,
      borderColor: 'transparent',
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: color.onMediaTrack,
    },
    lit: { backgroundColor: color.onMedia },
    danger: { backgroundColor: color.danger },
    focused: { borderColor: color.onMedia },
    pressed: { opacity: 0.6 },
  });
