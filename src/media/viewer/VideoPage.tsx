import { use, useLayoutEffect, useState, type ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { VideoPlayer, type VideoStatus } from '@/platform/video/VideoPlayer';
import { useWindowSize } from '@/platform/windowSize';
import { useAppDispatch } from '@/store/hooks';
import { Ionicon } from '@/ui/controls';
import { normalizeImageUri } from '@/ui/format/imageUri';
import { Text } from '@/ui/text';
import { useTheme } from '@/ui/theme';
import { OutOfSightContext } from '@/ui/useIsInForeground';
import { audioPlaybackActions } from '@/voice/playback/slice';

import { ACTIONS_HEIGHT, LEAST_INSET } from './ViewerControls';

interface VideoPageProps {
  /** The sender's own file comes first; without it, the server's copy is played. */
  addresses: readonly string[];
  /** Until the video's first picture is there. */
  poster: ReactNode;
  isActive: boolean;
}

export function VideoPage({ addresses, poster, isActive }: VideoPageProps) {
  const { color } = useTheme();
  const area = useFreeArea();
  const dispatch = useAppDispatch();
  const [status, setStatus] = useState<VideoStatus>('loading');
  const [hasStarted, setStarted] = useState(false);
  const [failures, setFailures] = useState(0);
  const address = addresses[Math.min(failures, addresses.length - 1)];

  // A voice message or video note that plays is silenced before the video begins, which an effect does.
  useLayoutEffect(() => {
    if (isActive) dispatch(audioPlaybackActions.setPlaying(null));
  }, [dispatch, isActive]);

  const onStatus = (now: VideoStatus) => {
    if (now === 'ready') setStarted(true);
    if (now === 'error' && failures < addresses.length - 1) setFailures(failures + 1);
    else setStatus(now);
  };

  return (
    <View style={[styles.area, area]}>
      {!hasStarted && poster}
      <VideoPlayer
        uri={normalizeImageUri(address) ?? address}
        fit="contain"
        controls
        allowsFullscreen
        isPlaying={isActive}
        isSilenced={use(OutOfSightContext)}
        onStatus={onStatus}
        style={styles.video}
      />
      {status !== 'ready' && (
        <View style={styles.notice}>
          {status === 'loading' ? (
            <ActivityIndicator size="large" color={color.onMedia} />
          ) : (
            <>
              <Ionicon name="alert-circle-outline" size={36} color="onMedia" />
              <Text color="onMedia">Не удалось загрузить видео</Text>
            </>
          )}
        </View>
      )}
    </View>
  );
}

/** The player's own controls lie at its lower edge: they must not end up under the viewer's. */
const useFreeArea = () => {
  const { width, height } = useWindowSize();
  const { left, right, ...insets } = useSafeAreaInsets();
  const bottom = Math.max(insets.bottom, LEAST_INSET) + ACTIONS_HEIGHT;
  // In the middle of the screen, as photos are, unless that leaves too little of a low one.
  return { top: height > width ? bottom : 0, bottom, left, right };
};

const styles = StyleSheet.create({
  area: { position: 'absolute' },
  video: { ...StyleSheet.absoluteFill, width: '100%', height: '100%' },
  notice: {
    ...StyleSheet.absoluteFill,
    pointerEvents: 'none',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
  },
});
