/*
 * Shows streams and plays tracks with the browser's own media elements. The picture is muted, so
 * sound comes only from playSound, whose player belongs to no component.
 */
import { useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';

import type { StreamViewProps } from './webrtc.types';

export const StreamView = ({ stream, mirror, zOrder, style }: StreamViewProps) => {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    const element = video.current!;
    element.srcObject = stream;
    return () => {
      element.srcObject = null;
    };
  }, [stream]);

  const box = StyleSheet.flatten(style) as object;
  const transform = mirror ? 'scaleX(-1)' : undefined;
  return (
    <video
      ref={video}
      autoPlay
      disablePictureInPicture
      muted
      playsInline
      style={{ ...box, objectFit: 'cover', zIndex: zOrder, transform }}
    />
  );
};

/**
 * A stopped track can't be started again; the next use needs a new stream.
 */
export const endStream = (stream: MediaStream) =>
  stream.getTracks().forEach((track) => track.stop());

/** Plays until the returned function is called, whatever is on the screen meanwhile. */
export const playSound = (track: MediaStreamTrack) => {
  const player = new Audio();
  player.srcObject = new MediaStream([track]);
  // Browsers may refuse to play before the user has touched the page; that rejection is dropped.
  player.play().catch(() => {});
  return () => {
    player.pause();
    player.srcObject = null;
  };
};
