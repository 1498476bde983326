/*
 * Draws the small bar that stands for a minimized call, with its title, its running time and a
 * button to hang up. The owner decides what a press on it does, and the bar only words it to match
 * the phase. While mounted it is entered in callBar, and its place and height come from the same
 * module, so both sides reckon with the same size. The time comes from the call's own clock, which
 * the full header reads as well, so it doesn't start over on minimizing.
 */
import { useLayoutEffect, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import type { CallClock } from './callClock';
import { BAR_HEIGHT, BAR_TOP, callBar } from './callCover';
import type { CallRecord } from '../types';

interface MinimizedBarProps {
  call: CallRecord;
  title: string;
  clock: CallClock;
  /**
   * Goes back to the call or, once it has ended, closes it. The label for screen readers says
   * which, and has to be kept in step with the owner's choice.
   */
  onPress: () => void;
  onHangup: () => void;
}

/** What is left of the call screen while the user works elsewhere in the app. */
export function MinimizedBar({ call, title, clock, onPress, onHangup }: MinimizedBarProps) {
  const styles = useThemedStyles(createStyles);
  const { top } = useSafeAreaInsets();
  // Empty while there is no time to show, and then the text is left out.
  const time = useSyncExternalStore(clock.subscribe, clock.get);
  const isOver = call.phase === 'ended';
  // A layout effect, so that the bar is entered before it is first painted. What enter returns is
  // React's cleanup for when the bar goes.
  useLayoutEffect(() => callBar.enter(), []);
  return (
    <View style={[styles.place, { top: top + BAR_TOP }]}>
      <View style={styles.bar}>
        <Pressable
          role="button"
          accessibilityLabel={isOver ? 'Звонок завершён. Закрыть' : `${title}. Вернуться к звонку`}
          onPress={onPress}
          style={({ pressed }) => [styles.call, pressed && styles.pressed]}
        >
          <Icon name={call.media === 'video' ? 'video' : 'phone'} size={16} color="onAccent" />
          <Text
            variant="preview"
            weight="semibold"
            color="onAccent"
            numberOfLines={1}
            style={styles.title}
          >
            {isOver ? 'Звонок завершён' : title}
          </Text>
          {time !== '' && (
            <Text variant="preview" color="onAccentMuted" style={styles.time}>
              {time}
            </Text>
          )}
        </Pressable>
        {!isOver && (
          <Pressable
            role="button"
            accessibilityLabel="Завершить звонок"
            hitSlop={6}
            onPress={onHangup}
            style={({ pressed }) => [styles.hangup, pressed && styles.pressed]}
          >
            <Icon name="phone-off" size={16} color="onAccent" />
          </Pressable>
        )}
      </View>
    </View>
  );
}

/**
 * The place spans the whole width but lets touches through beside the bar. BAR_HEIGHT is a
 * minimum, so enlarged letters can make the bar higher. Only the title shrinks, which leaves the
 * time readable next to a long name. The button to hang up is 28 wide, and its hitSlop of 6 on
 * each side makes 40 to press.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    place: {
      position: 'absolute',
      left: 0,
      right: 0,
      alignItems: 'center',
      pointerEvents: 'box-none',
    },
    bar: {
      minWidth: '56%',
      maxWidth: '80%',
      minHeight: BAR_HEIGHT,
      flexDirection: 'row',
      alignItems: 'center',
      borderRadius: radius.full,
      // Many headers have the same colour.
      borderWidth: 1,
      borderColor: color.onMediaTrack,
      backgroundColor: color.accent,
      boxShadow: `0 6px 20px -6px ${color.scrimControl}`,
    },
    call: {
      flex: 1,
      minHeight: BAR_HEIGHT,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.sm,
      paddingHorizontal: space.lg,
    },
    title: { flexShrink: 1 },
    time: { fontVariant: ['tabular-nums'] },
    hangup: {
      marginRight: 5,
      width: 28,
      height: 28,
      borderRadius: 14,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: color.danger,
    },
    pressed: { opacity: 0.7 },
  });
