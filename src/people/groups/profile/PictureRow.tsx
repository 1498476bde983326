import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Divider } from '@/ui/controls';
import { theme } from '@/ui/theme';

export const PICTURE = 44;

interface PictureRowProps {
  /** Of the size above. */
  picture: ReactNode;
  children: ReactNode;
  onPress: () => void;
  disabled?: boolean;
  /** A line above sets the row apart from the one before it. */
  divided?: boolean;
}

/** A row of a card, with a round picture. */
export function PictureRow({ picture, children, onPress, disabled, divided }: PictureRowProps) {
  return (
    <View>
      {divided && (
        <View style={styles.line}>
          <Divider />
        </View>
      )}
      <Pressable
        role="button"
        disabled={disabled}
        onPress={onPress}
        style={({ pressed }) => [styles.row, pressed && styles.pressed]}
      >
        {picture}
        {children}
      </Pressable>
    </View>
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    minHeight: 60,
    paddingHorizontal: space.lg,
    paddingVertical: space.sm,
  },
  pressed: { opacity: 0.5 },
  line: { marginStart: space.lg + PICTURE + space.md },
});
