import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { MediaPicture } from '@/media/MediaPicture';
import { Icon, type IconName } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import type { StoryFrame } from './frames';
import { StoryVideo } from './StoryVideo';
import { Wait } from './Wait';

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
          isPoster={hasVideo}
          onSettled={(hasCome) => kind === 'image' && onReady(true, !hasCome)}
        />
      )}
      {hasVideo && <StoryVideo key={frame.id} uri={videoUrl} paused={paused} onReady={onReady} />}
    </>
  );
}

interface StoryPictureProps {
  uri: string;
  /** Of a video, which has signs of its own. */
  isPoster: boolean;
  onSettled: (hasCome: boolean) => void;
}

function StoryPicture({ uri, isPoster, onSettled }: StoryPictureProps) {
  const [state, setState] = useState<'coming' | 'there' | 'missing'>('coming');
  const settle = (hasCome: boolean) => {
    setState(hasCome ? 'there' : 'missing');
    onSettled(hasCome);
  };
  return (
    <>
      {!isPoster && state === 'coming' && <Wait />}
      {!isPoster && state === 'missing' && <Note icon="image" />}
      {/* Few photos have the shape of the screen. */}
      {state === 'there' && (
        <View style={styles.around}>
          <MediaPicture uri={uri} surface="preview" isBlurred style={styles.colours} />
        </View>
      )}
      <MediaPicture uri={uri} surface="preview" onSettled={settle} style={styles.picture} />
    </>
  );
}

const Note = ({ icon, text }: { icon: IconName; text?: string }) => (
  <View style={styles.middle}>
    <Icon name={icon} size={40} color="onMediaMuted" />
    {text && <Text color="onMediaMuted">{text}</Text>}
  </View>
);

const styles = StyleSheet.create({
  around: {
    position: 'absolute',
    // Enlarged, it takes little memory, and its soft edges lie outside.
    top: '20%',
    left: '20%',
    width: '60%',
    height: '60%',
    transform: [{ scale: 2 }],
    opacity: 0.6,
  },
  colours: { width: '100%', height: '100%' },
  picture: { ...StyleSheet.absoluteFill, width: '100%', height: '100%', objectFit: 'contain' },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: theme.space.md },
});
