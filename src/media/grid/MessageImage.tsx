/*
 * Shows one photo of a message as a pressable picture. The caller's style gives the box its size
 * and place, and the picture inside stretches to fill it.
 */
import { StyleSheet, type StyleProp, type ViewStyle } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { LONG_PRESS_DELAY_MS, useTapUnlessLongPress } from '@/ui/longPress';
import { useTheme } from '@/ui/theme';

import { MediaPicture } from '../MediaPicture';

interface MessageImageProps {
  uri: string;
  localUri?: string;
  onPress?: () => void;
  onLongPress?: () => void;
  /** Without round corners. */
  flush?: boolean;
  resizeMode?: 'cover' | 'contain';
  accessibilityLabel?: string;
  /** Its size and place. */
  style: StyleProp<ViewStyle>;
}

export function MessageImage({
  uri,
  localUri,
  onPress,
  onLongPress,
  flush = false,
  resizeMode = 'cover',
  accessibilityLabel = 'Открыть фото',
  style,
}: MessageImageProps) {
  const { color, radius } = useTheme();
  const press = useTapUnlessLongPress(onPress, onLongPress);
  // Box and picture share this radius, so the ground stays hidden behind the picture's corners. It
  // follows `style` in the array below and so overrides a `borderRadius` given there.
  const borderRadius = flush ? 0 : radius.md;
  return (
    <Pressable
      {...press}
      delayLongPress={LONG_PRESS_DELAY_MS}
      accessibilityRole="imagebutton"
      accessibilityLabel={accessibilityLabel}
      style={[style, { backgroundColor: color.border, borderRadius }]}
    >
      <MediaPicture
        uri={uri}
        localUri={localUri}
        surface="message"
        style={[styles.picture, { objectFit: resizeMode, borderRadius }]}
      />
    </Pressable>
  );
}

/**
 * Percentages of the Pressable: without a size in `style` the picture has nothing to fill.
 */
const styles = StyleSheet.create({ picture: { width: '100%', height: '100%' } });
