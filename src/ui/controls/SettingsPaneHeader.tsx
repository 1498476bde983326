import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import { Text } from '../text';
import { useThemedStyles, type ThemeTokens } from '../theme';
import { Icon } from './Icon';

export interface SettingsPaneHeaderProps {
  title: string;
  onBack?: () => void;
  right?: ReactNode;
}

export function SettingsPaneHeader({ title, onBack, right }: SettingsPaneHeaderProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.header}>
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
      <Text size={18} weight="bold" numberOfLines={1} style={styles.title}>
        {title}
      </Text>
      {right}
    </View>
  );
}

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    header: {
      height: 52,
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
  });
