import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import { Divider } from '../controls/Divider';
import { theme } from '../theme';

export const PICTURE = 44;

export interface PictureRowProps {
  /** Of the size above. */
  picture: ReactNode;
  children: ReactNode;
  accessibilityLabel?: string;
  onPress: () => void;
  disabled?: boolean;
  /** A line above sets the row apart from the one before it. */
  divided?: boolean;
}

/** A row of a card, with a round picture. */
export function PictureRow({ picture, children, divided, ...press }: PictureRowProps) {
  return (
    <View>
      {divided && (
        <View style={styles.line}>
          <Divider />
        </View>
      )}
      <Pressable
        role="button"
        {...press}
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
