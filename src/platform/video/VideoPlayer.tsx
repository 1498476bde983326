import {
  useVideoPlayer,
  VideoView,
  type VideoPlayer as Player,
  type VideoPlayerStatus,
} from 'expo-video';
import { useEffect, useEffectEvent } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

import { fileAddress } from '../files/fileAddress';

export type VideoStatus = 'loading' | 'ready' | 'error';

export interface VideoPlayerProps {
  uri: string;
  fit: 'contain' | 'cover';
  isPlaying: boolean;
  /** Pauses also what was started by the controls. They start it again. */
  isSilenced?: boolean;
  /** The player's own: play, pause, seek. */
  controls?: boolean;
  loop?: boolean;
  muted?: boolean;
  allowsFullscreen?: boolean;
  onStatus?: (status: VideoStatus, error?: unknown) => void;
  style?: StyleProp<ViewStyle>;
}

/** One video. When it goes, so do the player and what it has loaded. */
export function VideoPlayer({
  uri,
  fit,
  isPlaying,
  isSilenced = false,
  controls = false,
  loop = false,
  muted = false,
  allowsFullscreen = false,
  onStatus,
  style,
}: VideoPlayerProps) {
  const player = useVideoPlayer(fileAddress(uri));

  const tell = useEffectEvent((status: VideoPlayerStatus, error?: unknown) => {
    if (status !== 'idle') onStatus?.(status === 'readyToPlay' ? 'ready' : status, error);
  });
  useEffect(() => {
    const subscription = player.addListener('statusChange', ({ status, error }) =>
      tell(status, error),
    );
    tell(player.status);
    return () => subscription.remove();
  }, [player]);

  useEffect(() => setUp(player, loop, muted), [player, loop, muted]);
  useEffect(() => {
    if (isPlaying) player.play();
    else player.pause();
  }, [player, isPlaying]);
  useEffect(() => {
    if (isSilenced) player.pause();
  }, [player, isPlaying, isSilenced]);

  return (
    <VideoView
      player={player}
      contentFit={fit}
      nativeControls={controls}
      fullscreenOptions={{ enable: allowsFullscreen }}
      // The other kind is neither clipped nor faded with what lies around it.
      surfaceType="textureView"
      style={style}
    />
  );
}

const setUp = (player: Player, loop: boolean, muted: boolean) => {
  player.loop = loop;
  player.muted = muted;
};
