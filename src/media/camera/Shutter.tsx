/*
 * Draws the shutter as a fixed ring around a disc that changes shape with the recording state. It
 * keeps no state of its own: what it shows and says follows from the props, and the press goes
 * straight to the caller.
 */
import { StyleSheet } from 'react-native';
import Animated, { useAnimatedStyle, withTiming } from 'react-native-reanimated';

import { Pressable } from '@/platform/Pressable';
import { theme } from '@/ui/theme';

interface ShutterProps {
  isVideo: boolean;
  isRecording: boolean;
  /**
   * Blocks presses and dims the ring while a step is under way.
   */
  isBusy: boolean;
  onPress: () => void;
}

/**
 * Recording is asked about first, since `isVideo` may be true then as well and would give the
 * label for starting.
 */
const labelOf = ({ isVideo, isRecording }: ShutterProps) => {
  if (isRecording) return 'Остановить запись';
  return isVideo ? 'Записать видео' : 'Сделать фото';
};

export function Shutter(props: ShutterProps) {
  const { isVideo, isRecording, isBusy, onPress } = props;
  // A radius of 29 makes the 58 wide disc a circle; 8 on 30 gives a rounded square, the sign for
  // stopping.
  const [size, borderRadius] = isRecording ? [30, 8] : [58, 29];
  const disc = useAnimatedStyle(() => ({
    width: withTiming(size, { duration: 180 }),
    height: withTiming(size, { duration: 180 }),
    borderRadius: withTiming(borderRadius, { duration: 180 }),
  }));
  return (
    <Pressable
      role="button"
      accessibilityLabel={labelOf(props)}
      disabled={isBusy}
      onPress={onPress}
      style={({ pressed }) => [styles.ring, (pressed || isBusy) && styles.dimmed]}
    >
      <Animated.View style={[isVideo ? styles.red : styles.white, disc]} />
    </Pressable>
  );
}

/**
 * The border lies within the 74, which leaves 66 inside and so a gap of 4 around the 58 wide disc.
 */
const styles = StyleSheet.create({
  ring: {
    width: 74,
    height: 74,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 37,
    borderWidth: 4,
    borderColor: theme.color.onMedia,
    backgroundColor: theme.color.scrimControl,
  },
  dimmed: { opacity: 0.6 },
  red: { backgroundColor: theme.color.danger },
  white: { backgroundColor: theme.color.onMedia },
});
