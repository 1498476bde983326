import { ActivityIndicator, StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';

import { selectUploadItem } from '@/media/uploads/selectors';
import { Pressable } from '@/platform/Pressable';
import type { ChatKey } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';
import { Ionicon } from '@/ui/controls';
import { LONG_PRESS_DELAY_MS, useTapUnlessLongPress } from '@/ui/longPress';
import { useTheme } from '@/ui/theme';

import { MediaPicture } from '../MediaPicture';

interface MessageVideoProps {
  /** Absent while the server still works on it. */
  uri?: string | null;
  posterUri?: string | null;
  localPosterUri?: string;
  onPress?: () => void;
  onLongPress?: () => void;
  /** Without round corners. */
  flush?: boolean;
  resizeMode?: 'cover' | 'contain';
  accessibilityLabel?: string;
  /** Given while it is uploaded. */
  chatKey?: ChatKey;
  clientKey?: string;
  /** Its size and place. */
  style: StyleProp<ViewStyle>;
}

/** The still of a video, and whether it can be played. */
export function MessageVideo({
  uri,
  posterUri,
  localPosterUri,
  onPress,
  onLongPress,
  flush = false,
  resizeMode = 'cover',
  accessibilityLabel = 'Открыть видео',
  chatKey,
  clientKey,
  style,
}: MessageVideoProps) {
  const { color, radius } = useTheme();
  const press = useTapUnlessLongPress(uri ? onPress : undefined, onLongPress);
  const borderRadius = flush ? 0 : radius.md;
  const mark = uri ? <PlayMark /> : <ActivityIndicator size="large" color={color.onMedia} />;
  return (
    <Pressable
      {...press}
      delayLongPress={LONG_PRESS_DELAY_MS}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      style={[styles.box, { borderRadius }, style]}
    >
      <View style={[styles.ground, { backgroundColor: color.scrim }]} />
      <MediaPicture
        uri={posterUri}
        localUri={localPosterUri}
        surface="poster"
        style={[StyleSheet.absoluteFill, styles.picture, { objectFit: resizeMode, borderRadius }]}
      />
      {chatKey && clientKey ? (
        <UnlessUploading chatKey={chatKey} clientKey={clientKey}>
          {mark}
        </UnlessUploading>
      ) : (
        mark
      )}
    </Pressable>
  );
}

interface UnlessUploadingProps {
  chatKey: ChatKey;
  clientKey: string;
  children: React.ReactNode;
}

/** The buttons of the upload stand there meanwhile. */
function UnlessUploading({ chatKey, clientKey, children }: UnlessUploadingProps) {
  const upload = useAppSelector(selectUploadItem(chatKey, clientKey));
  return upload && upload.status !== 'done' ? null : children;
}

function PlayMark() {
  const { color } = useTheme();
  return (
    <View
      style={[
        styles.play,
        { backgroundColor: color.scrimControl, borderColor: color.onMediaBorder },
      ]}
    >
      <Ionicon name="play" size={26} color="onMedia" style={styles.glyph} />
    </View>
  );
}

const PLAY_SIZE = 56;

const styles = StyleSheet.create({
  box: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  // On a dense screen it would show as a dark line along the edges of the still.
  ground: { position: 'absolute', inset: 1 },
  picture: { width: '100%', height: '100%' },
  play: {
    width: PLAY_SIZE,
    height: PLAY_SIZE,
    borderRadius: PLAY_SIZE / 2,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  // A triangle looks centred when it stands a little to the right.
  glyph: { marginLeft: 3 },
});
