/*
 * Draws the button that folds and unfolds the strip beside a shared screen. It keeps no state: the
 * parent changes isFolded after onToggle, and the arrow, label and background follow from it.
 */
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { RAIL_HEAD } from './arrangement/places';

interface RailHeadProps {
  isFolded: boolean;
  onToggle: () => void;
}

/** Folds the strip beside a shared screen. The thumbnails move away under it; folded, it lies on the screen. */
export const RailHead = ({ isFolded, onToggle }: RailHeadProps) => (
  <View style={[styles.head, !isFolded && styles.covering]}>
    <Pressable
      role="button"
      accessibilityLabel={isFolded ? 'Показать участников' : 'Скрыть участников'}
      hitSlop={8}
      onPress={onToggle}
      style={({ pressed }) => [styles.toggle, pressed && styles.pressed]}
    >
      <Text size={22} color="onMedia" style={styles.arrow}>
        {isFolded ? '‹' : '›'}
      </Text>
    </Pressable>
  </View>
);

const { color, radius } = theme;

/**
 * RAIL_HEAD is spread first, so the keys after it win. With box-none the head takes no touches
 * outside the button, and what lies under it can still be reached there.
 */
const styles = StyleSheet.create({
  head: {
    ...RAIL_HEAD,
    position: 'absolute',
    top: 0,
    right: 0,
    alignItems: 'center',
    pointerEvents: 'box-none',
  },
  covering: { backgroundColor: color.callStage },
  toggle: {
    minWidth: 44,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    backgroundColor: color.scrimControl,
  },
  arrow: { lineHeight: 24 },
  pressed: { opacity: 0.6 },
});
