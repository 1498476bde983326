/*
 * Draws a round icon button on a frosted disc. The press area wraps a FrostedSurface, which gets
 * the same circle for its outer view and for its content, so blur and icon share one centre.
 */
import { StyleSheet, type PressableProps } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import type { ThemeColorName } from '../theme';
import { FrostedSurface } from './FrostedSurface';
import { Icon, type IconName } from './Icon';

interface FrostedButtonProps {
  name: IconName;
  onPress?: () => void;
  accessibilityLabel: string;
  size?: number;
  iconSize?: number;
  color?: ThemeColorName;
  hitSlop?: PressableProps['hitSlop'];
}

export function FrostedButton({
  name,
  onPress,
  accessibilityLabel,
  size = 44,
  iconSize = 22,
  color,
  hitSlop = 10,
}: FrostedButtonProps) {
  // Half the size as the radius makes a disc: 44 gives 22. With no fade passed, the surface clips
  // its blur to this shape.
  const circle = { width: size, height: size, borderRadius: size / 2 };
  return (
    <Pressable
      role="button"
      accessibilityLabel={accessibilityLabel}
      hitSlop={hitSlop}
      onPress={onPress}
      style={({ pressed }) => pressed && styles.pressed}
    >
      <FrostedSurface style={circle} contentStyle={[circle, styles.content]}>
        <Icon name={name} size={iconSize} color={color} />
      </FrostedSurface>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  pressed: { opacity: 0.6 },
  content: { alignItems: 'center', justifyContent: 'center' },
});
