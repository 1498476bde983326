/*
 * Draws the bar above the chat list: a button for a new chat, the title with the story stack, and
 * a button for a new story. It takes its height from the same constant as the other headers and
 * adds the safe area itself, since the router's header is switched off for this tab.
 */
import { router } from 'expo-router';
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { PlainView } from '@/platform/PlainView';
import { IconButton } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { lazyOverlay } from '../lazyScreen';
import { HEADER_HEIGHT } from '../useHeaderOptions';

/**
 * Made once at module level: a call inside the component would give a new component type at each
 * render, and the stack would be mounted anew and lose its state.
 */
const StoryStack = lazyOverlay('StoryStack');

/** As the router's own headers, which take three times as long to draw. */
export function ChatsHeader() {
  const styles = useThemedStyles(createStyles);
  const { top, left, right } = useSafeAreaInsets();
  // Height includes padding in React Native, so the top inset goes into both. With an inset of 40
  // the bar is HEADER_HEIGHT + 40 high and its content still has HEADER_HEIGHT. The side insets
  // keep the buttons clear of a cutout when the phone is turned.
  const besideSystemBars = {
    height: HEADER_HEIGHT + top,
    paddingTop: top,
    paddingLeft: left + theme.space.sm,
    paddingRight: right + theme.space.sm,
  };
  return (
    <PlainView style={[styles.header, besideSystemBars]}>
      <IconButton
        name="edit"
        color="accent"
        accessibilityLabel="Новый чат"
        // Two quick presses open one.
        onPress={() => router.navigate('/(app)/new-chat')}
      />
      <PlainView style={styles.title}>
        <StoryStack />
        <Text variant="title" weight="semibold" numberOfLines={1}>
          Чаты
        </Text>
      </PlainView>
      <IconButton
        name="plus-circle"
        color="accent"
        accessibilityLabel="Новая история"
        onPress={() => router.navigate('/(app)/story-gallery')}
      />
    </PlainView>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    header: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      backgroundColor: color.surface,
    },
    title: {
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
