/*
 * Draws a pane's title bar in one of two layouts. Without left, the title fills the room between
 * an optional back button and right; with left, it is centred between two side boxes and set
 * slightly smaller. The height grows by the safe area's top inset, so the bar's colour runs up
 * under it.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Pressable } from '@/platform/Pressable';

import { Text } from '../text';
import { useThemedStyles, type ThemeTokens } from '../theme';
import { Icon } from './Icon';

interface SettingsPaneHeaderProps {
  title: string;
  onBack?: () => void;
  /** In place of the way back; the title then stands in the middle. */
  left?: ReactNode;
  right?: ReactNode;
}

/**
 * The height without the inset: a top of 44 makes the header 96 high with 44 of padding, which
 * leaves 52.
 */
const HEIGHT = 52;

/**
 * With left given, the right box is drawn even if right is empty, since the title would otherwise
 * slide off centre.
 */
export function SettingsPaneHeader({ title, onBack, left, right }: SettingsPaneHeaderProps) {
  const styles = useThemedStyles(createStyles);
  const { top } = useSafeAreaInsets();
  return (
    // The pane reaches up to the window's edge.
    <View style={[styles.header, { height: HEIGHT + top, paddingTop: top }]}>
      {onBack && (
        <Pressable
          role="button"
          accessibilityLabel="Назад"
          hitSlop={12}
          onPress={onBack}
          style={({ pressed }) => pressed && styles.pressed}
        >
          <Icon name="chevron-left" size={26} />
        </Pressable>
      )}
      {left && <View style={styles.side}>{left}</View>}
      <Text
        size={left ? 17 : 18}
        weight="bold"
        numberOfLines={1}
        style={[styles.title, !!left && styles.centred]}
      >
        {title}
      </Text>
      {left ? <View style={[styles.side, styles.end]}>{right}</View> : right}
    </View>
  );
}

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    header: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.sm,
      paddingHorizontal: space.md,
      backgroundColor: color.surface,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: color.border,
    },
    pressed: { opacity: 0.5 },
    title: { flex: 1 },
    centred: { textAlign: 'center' },
    // Both sides are equally wide, or the middle wouldn't be one.
    side: { minWidth: 88, alignItems: 'flex-start' },
    end: { alignItems: 'flex-end' },
  });
