import { useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { MediaPicture } from '@/media/MediaPicture';
import { Icon, type IconName } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';
import { useHasPassed } from '@/ui/useHasPassed';

import type { StoryFrame } from './frames';
import { StoryVideo } from './StoryVideo';

interface StoryCellProps {
  frame: StoryFrame | null;
  /** It is the one in view. Only that one plays its video. */
  active: boolean;
  paused: boolean;
  loading: boolean;
  onReady: (isReady: boolean, isMissing?: boolean) => void;
}

export function StoryCell({ frame, active, paused, loading, onReady }: StoryCellProps) {
  if (!frame) return active && !loading ? <Note icon="image" text="Нет истории" /> : <Wait />;
  const { kind, imageUrl, videoUrl } = frame;
  const hasVideo = active && !!videoUrl;
  if (!imageUrl && !hasVideo) {
    return loading ? <Wait /> : <Note icon="clock" text="Видео готовится…" />;
  }
  return (
    <>
      {/* The same one before, while and after the video plays, so that nothing goes black in between. */}
      {imageUrl && (
        <StoryPicture
          uri={imageUrl}
          onSettled={(hasCome) => kind === 'image' && onReady(true, !hasCome)}
        />
      )}
      {hasVideo && <StoryVideo key={frame.id} uri={videoUrl} paused={paused} onReady={onReady} />}
    </>
  );
}

interface StoryPictureProps {
  uri: string;
  onSettled: (hasCome: boolean) => void;
}

function StoryPicture({ uri, onSettled }: StoryPictureProps) {
  const [isSettled, setSettled] = useState(false);
  const settle = (hasCome: boolean) => {
    setSettled(true);
    onSettled(hasCome);
  };
  return (
    <>
      {!isSettled && <Wait />}
      <MediaPicture uri={uri} surface="preview" onSettled={settle} style={styles.picture} />
    </>
  );
}

const WAIT_SHOWS_MS = 300;

/** Most have nothing to show: what comes soon shouldn't flicker. */
const Wait = () => (
  <View style={styles.middle}>
    {useHasPassed(WAIT_SHOWS_MS) && <ActivityIndicator size="large" color={theme.color.onMedia} />}
  </View>
);

const Note = ({ icon, text }: { icon: IconName; text: string }) => (
  <View style={styles.middle}>
    <Icon name={icon} size={40} color="onMediaMuted" />
    <Text color="onMediaMuted">{text}</Text>
  </View>
);

const styles = StyleSheet.create({
  picture: { ...StyleSheet.absoluteFill, width: '100%', height: '100%', objectFit: 'contain' },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: theme.space.md },
});
