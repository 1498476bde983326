/*
 * Plays a local video and lays a spinner or an error text over it until the player says that it is
 * ready. The player's status drives both the cover and a diagnostic report of a failure to open.
 */
import { use, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { captureUploadDiag } from '@/lib/clientLog';
import { needsCacheCopy, uriSchemeOf } from '@/media/uploads/transports';
import { appFolders } from '@/platform/files/localFiles';
import { VideoPlayer, type VideoStatus } from '@/platform/video/VideoPlayer';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';
import { OutOfSightContext } from '@/ui/useIsInForeground';

/** A video on this device, with the player's own controls. */
export function PreviewVideo({ uri }: { uri: string }) {
  const [status, setStatus] = useState<VideoStatus>('loading');
  // A ref, because noting a report must not cause another drawing. It remembers the last reported
  // uri only.
  const reported = useRef<string>(null);

  const follow = (next: VideoStatus, error?: unknown) => {
    setStatus(next);
    // The status is set before this check, so a repeated error still changes the cover, while a
    // uri that fails several times in a row is reported once.
    if (next !== 'error' || reported.current === uri) return;
    reported.current = uri;
    const outsideAppDir = needsCacheCopy(uri, appFolders());
    captureUploadDiag(
      { kind: 'video', phase: 'previewPlay', uriScheme: uriSchemeOf(uri), outsideAppDir },
      error ?? new Error('video preview failed to open'),
    );
  };
  // The player stays mounted beneath the cover, since its own status is what takes the cover away.
  // The cover passes touches on to the controls.
  return (
    <View style={styles.stage}>
      <VideoPlayer
        uri={uri}
        fit="contain"
        controls
        isPlaying={false}
        isSilenced={use(OutOfSightContext)}
        onStatus={follow}
        style={styles.video}
      />
      {status !== 'ready' && (
        <View style={styles.over}>
          {status === 'loading' ? (
            <ActivityIndicator size="large" color={theme.color.onMedia} />
          ) : (
            <Text variant="preview" color="onMedia">
              Не удалось открыть видео
            </Text>
          )}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  stage: { flex: 1 },
  video: { width: '100%', height: '100%' },
  over: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
});
