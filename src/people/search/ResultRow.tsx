import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { Text, useTypeScale } from '@/ui/text';
import { useThemedStyles, type ThemeColorName, type ThemeTokens, type TypeScale } from '@/ui/theme';

export const RESULT_PICTURE = 44;
const PADDING = 10;
const GAP = 3;

/** That of two lines, also where there is only one. */
const heightOf = ({ title, caption }: TypeScale) =>
  2 * PADDING + Math.max(RESULT_PICTURE, Math.round((title + caption) * 1.25) + GAP);

interface ResultRowProps {
  /** An avatar of the size above. */
  picture: ReactNode;
  title: string;
  subtitle?: string | null;
  /** Muted unless it says something that matters now. */
  subtitleColor?: ThemeColorName;
  verified?: boolean;
  /** Stands at the end. */
  trailing?: ReactNode;
  onPress: () => void;
  disabled?: boolean;
}

/** What a search found: a person, a bot, a chat. */
export function ResultRow(props: ResultRowProps) {
  const {
    picture,
    title,
    subtitle,
    subtitleColor = 'textMuted',
    verified,
    trailing,
    onPress,
    disabled,
  } = props;
  const styles = useThemedStyles(createStyles);
  const minHeight = heightOf(useTypeScale());
  return (
    <Pressable
      role="button"
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      {picture}
      <View style={[styles.content, { minHeight }]}>
        <View style={styles.texts}>
          <View style={styles.title}>
            <Text variant="title" weight="bold" numberOfLines={1} style={styles.name}>
              {title}
            </Text>
            {verified && (
              <Icon name="check-circle" size={15} color="accent" label="Подтверждённый аккаунт" />
            )}
          </View>
          {!!subtitle && (
            <Text variant="caption" color={subtitleColor} numberOfLines={1}>
              {subtitle}
            </Text>
          )}
        </View>
        {trailing}
      </View>
    </Pressable>
  );
}

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    // The texts begin where those of the chat list do, whose pictures are a little smaller.
    row: { flexDirection: 'row', alignItems: 'center', gap: space.sm, paddingStart: space.lg },
    pressed: { backgroundColor: color.overlay },
    content: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      paddingVertical: PADDING,
      paddingEnd: space.lg,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: color.border,
    },
    texts: { flex: 1, gap: GAP },
    title: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
    name: { flexShrink: 1 },
  });
