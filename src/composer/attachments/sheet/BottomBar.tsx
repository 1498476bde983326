/*
 * Forms the foot of the sheet: the source tabs while nothing is selected, the caption field with
 * its send button afterwards, and any error of the session above either. Selection, sending and
 * error come from the picking session. Typed text goes both to the session and to the owner, and
 * the whole bar is moved up with the keyboard.
 */
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn, useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { usePicking, type PickingSession } from '@/media/gallery/picking';
import { useKeyboardShift } from '@/platform/typing/keyboardMotion';
import { Icon } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { CaptionBar } from '../CaptionBar';
import { AttachSourceTabs } from './AttachSourceTabs';

interface BottomBarProps {
  picking: PickingSession;
  onCaptionChange: (caption: string) => void;
  onSend: () => void;
}

/** Where else things could come from; once something has been picked, its caption. It rides on the keyboard. */
export function BottomBar({ picking, onCaptionChange, onSend }: BottomBarProps) {
  const styles = useThemedStyles(createStyles);
  const { bottom } = useSafeAreaInsets();
  // Negative while the keyboard is up. With a shift of -300 and a bottom inset of 34 the bar rises
  // by 266, since its own padding already covers the inset. With no keyboard the sum is 34, which
  // is cut to 0, or the bar would sink below the window.
  const shift = useKeyboardShift();
  // Reduced to a boolean, so that it changes with the first pick and with the loss of the last
  // one, not with those between.
  const isPicked = usePicking(picking, ({ selection }) => selection.length > 0);
  const isSending = usePicking(picking, (state) => state.isSending);
  const error = usePicking(picking, (state) => state.error);
  // The keyboard's height counts from the window's edge, where the system's bar is.
  const ride = useAnimatedStyle(() => ({
    transform: [{ translateY: Math.min(0, shift.get() + bottom) }],
  }));
  return (
    <Animated.View style={[styles.bar, { paddingBottom: bottom }, ride]}>
      {error !== null && (
        <Animated.View entering={FadeIn.duration(120)} role="alert" style={styles.error}>
          <Icon name="alert-circle" size={18} color="danger" />
          <Text variant="preview" color="danger" style={styles.errorText}>
            {error}
          </Text>
        </Animated.View>
      )}
      {isPicked ? (
        <Animated.View entering={FadeIn.duration(150)} style={styles.content}>
          <CaptionBar
            initialCaption={picking.caption()}
            onChange={(caption) => {
              // The caption field is unmounted when the selection becomes empty, and takes its
              // first text from picking.caption() when it is mounted again. So the session has to
              // hear of each change, not just the owner.
              picking.type(caption);
              onCaptionChange(caption);
            }}
            onSend={onSend}
            isSending={isSending}
          />
        </Animated.View>
      ) : (
        <View style={styles.content}>
          <AttachSourceTabs />
        </View>
      )}
    </Animated.View>
  );
}

/**
 * The bar has a background of its own because it slides over the grid, which does not shrink for
 * the keyboard but adds a margin at its end.
 */
const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    bar: {
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: color.border,
      backgroundColor: color.surface,
    },
    error: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.sm,
      paddingTop: space.md,
      paddingHorizontal: space.lg,
    },
    errorText: { flex: 1 },
    // Both have the same height, or the grid would move at the first pick.
    content: { minHeight: 64, justifyContent: 'center', padding: space.sm },
  });
