import { StyleSheet, View } from 'react-native';

import { captureImageError } from '@/lib/clientLog';
import type { Size } from '@/lib/geometry';
import { Picture } from '@/platform/Picture';
import { Pressable } from '@/platform/Pressable';
import { Ionicon } from '@/ui/controls';
import { normalizeImageUri } from '@/ui/format/imageUri';
import { LONG_PRESS_DELAY_MS, useTapUnlessLongPress } from '@/ui/longPress';
import { useTheme } from '@/ui/theme';

import { A_PICTURE } from './MessageImage';

export interface MessageVideoProps {
  posterUri?: string | null;
  size: Size;
  onLongPress?: () => void;
  flush?: boolean;
  fit?: 'cover' | 'contain';
}

/** A video's poster. */
export function MessageVideo({
  posterUri,
  size,
  onLongPress,
  flush = false,
  fit = 'cover',
}: MessageVideoProps) {
  const { color, radius } = useTheme();
  const press = useTapUnlessLongPress(undefined, onLongPress);
  const poster = normalizeImageUri(posterUri);
  return (
    <Pressable
      {...press}
      delayLongPress={LONG_PRESS_DELAY_MS}
      {...A_PICTURE}
      accessibilityLabel="Видео"
      style={[
        styles.box,
        size,
        { backgroundColor: color.scrim, borderRadius: flush ? 0 : radius.md },
      ]}
    >
      {poster && (
        <Picture
          uri={poster}
          onError={(reason) => captureImageError('poster', poster, reason)}
          style={[StyleSheet.absoluteFill, size, { objectFit: fit }]}
        />
      )}
      <View
        style={[
          styles.button,
          { backgroundColor: color.scrimControl, borderColor: color.onMediaBorder },
        ]}
      >
        <Ionicon name="play" size={26} color="onMedia" style={styles.glyph} />
      </View>
    </Pressable>
  );
}

const BUTTON_SIZE = 56;

const styles = StyleSheet.create({
  box: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  button: {
    width: BUTTON_SIZE,
    height: BUTTON_SIZE,
    borderRadius: BUTTON_SIZE / 2,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  // A triangle looks centred when it stands a little to the right.
  glyph: { marginLeft: 3 },
});
