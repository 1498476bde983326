/*
 * Draws the chats title as a rounded pill, with the story stack before the text.
 */
import { StyleSheet, View } from 'react-native';

import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { lazyOverlay } from '../lazyScreen';

const StoryStack = lazyOverlay('StoryStack');

export function ChatsTitle() {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.pill}>
      <StoryStack />
      <Text variant="title" weight="semibold" numberOfLines={1}>
        Чаты
      </Text>
    </View>
  );
}

/**
 * The height is a minimum rather than fixed, so the pill can still grow when the system's text
 * size is large.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    pill: {
      flexDirection: 'row',
      alignItems: 'center',
      // As high with the stack as without.
      minHeight: 36,
      paddingHorizontal: space.lg,
      paddingVertical: space.xs,
      borderRadius: radius.full,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: color.border,
      backgroundColor: color.chip,
    },
  });
