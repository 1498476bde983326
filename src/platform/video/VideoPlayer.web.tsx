import { useEffect, useEffectEvent, useRef, useState, type CSSProperties } from 'react';
import { StyleSheet } from 'react-native';

import type { VideoPlayerProps } from './VideoPlayer';

/** An element of its own: the package's browser version plays nothing until later. */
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
  const video = useRef<HTMLVideoElement>(null);
  const [failed, setFailed] = useState<string | null>(null);

  useEffect(() => {
    const element = video.current!;
    element.src = uri;
    return () => {
      // Otherwise it goes on loading, and playing, until the browser clears up.
      element.pause();
      element.removeAttribute('src');
      element.load();
    };
  }, [uri]);

  // A browser may refuse to play with sound before the first tap; the controls are there for that.
  const play = useEffectEvent(() => void video.current!.play().catch(() => {}));
  useEffect(() => {
    if (isPlaying) play();
    else video.current!.pause();
  }, [isPlaying, uri]);
  useEffect(() => {
    if (isSilenced) video.current!.pause();
  }, [isPlaying, isSilenced, uri]);

  const onError = () => {
    if (!video.current?.hasAttribute('src')) return;
    setFailed(uri);
    onStatus?.('error', video.current.error);
  };

  return (
    <video
      ref={video}
      // With nothing to play, they would lie on a grey plate.
      controls={controls && failed !== uri}
      controlsList={allowsFullscreen ? undefined : 'nofullscreen'}
      disablePictureInPicture
      loop={loop}
      muted={muted}
      playsInline
      preload="metadata"
      onLoadStart={() => onStatus?.('loading')}
      onWaiting={() => onStatus?.('loading')}
      onLoadedData={() => onStatus?.('ready')}
      // After a wait it comes also when the video is paused.
      onCanPlay={() => onStatus?.('ready')}
      onPlaying={() => onStatus?.('ready')}
      onError={onError}
      style={{ objectFit: fit, ...(StyleSheet.flatten(style) as CSSProperties) }}
    />
  );
}
