/*
 * Draws an avatar with a label beneath it as one single button. It keeps no state: the caller
 * starts the choosing in onPress and reports progress through busy, which blocks further presses
 * until it is false again.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Avatar, type AvatarProps } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

interface AvatarButtonProps extends Pick<AvatarProps, 'uri' | 'name' | 'size' | 'fallbackIcon'> {
  /** Stands beneath the photo. */
  label: string;
  onPress: () => void;
  /** A photo is being chosen or uploaded. */
  busy?: boolean;
  /**
   * Dims the whole button. While busy, the button is blocked as well, but only its label is dimmed
   * and a veil with a spinner covers the photo.
   */
  disabled?: boolean;
}

/** The photo at the top of an editor, and the way to change it. */
export function AvatarButton(props: AvatarButtonProps) {
  const {
    uri,
    name,
    size = 96,
    fallbackIcon,
    label,
    onPress,
    busy = false,
    disabled = false,
  } = props;
  // The veil's radius is half the size, so it is round like a circular photo: 96 gives 48.
  return (
    <Pressable
      role="button"
      accessibilityLabel={label}
      aria-busy={busy}
      disabled={disabled || busy}
      onPress={onPress}
      style={({ pressed }) => [styles.button, (pressed || disabled) && styles.dimmed]}
    >
      <View>
        <Avatar uri={uri} name={name} size={size} fallbackIcon={fallbackIcon} />
        {busy && (
          <View style={[styles.veil, { borderRadius: size / 2 }]}>
            <ActivityIndicator color={theme.color.onMedia} />
          </View>
        )}
      </View>
      <Text weight="semibold" color="accent" style={[styles.label, busy && styles.dimmed]}>
        {label}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: { alignSelf: 'center', alignItems: 'center', gap: theme.space.sm },
  dimmed: { opacity: 0.5 },
  veil: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.color.scrimControl,
  },
  label: { textAlign: 'center' },
});
