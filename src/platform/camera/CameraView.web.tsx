import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import { View } from 'react-native';

import { keepBlob } from '../blobFiles';
import type { CameraViewProps } from './camera.types';
import { openMedia, stopMedia } from './openMedia.web';
import { startRecording } from './recording.web';

const SIZE = { width: { ideal: 1920 }, height: { ideal: 1080 } };
const PHOTO_QUALITY = 0.85;

const photoOf = async (picture: HTMLVideoElement) => {
  const canvas = document.createElement('canvas');
  const [width, height] = [picture.videoWidth, picture.videoHeight];
  Object.assign(canvas, { width, height });
  canvas.getContext('2d')!.drawImage(picture, 0, 0);
  const blob = await new Promise<Blob | null>((resolve) =>
    canvas.toBlob(resolve, 'image/jpeg', PHOTO_QUALITY),
  );
  if (!blob) throw new Error('The camera gave no picture');
  return { uri: keepBlob(blob), width, height };
};

/** The browser's camera. It has no flash. */
export function CameraView({ ref, isActive, facing, onReady, onError, style }: CameraViewProps) {
  const picture = useRef<HTMLVideoElement>(null);
  const opening = useRef<Promise<MediaStream>>(undefined);
  const tellReady = useEffectEvent(() => onReady?.());
  const tellError = useEffectEvent((error: unknown) => onError?.(error));

  useEffect(() => {
    if (!isActive) return;
    let isGone = false;
    let stream: MediaStream | undefined;
    const open = async () => {
      const facingMode = facing === 'front' ? 'user' : 'environment';
      stream = await openMedia({ video: { facingMode, ...SIZE } });
      if (isGone || !picture.current) {
        stopMedia(stream);
        throw new Error('The camera is no longer wanted');
      }
      picture.current.srcObject = stream;
      await picture.current.play();
      return stream;
    };
    opening.current = open();
    opening.current.then(
      () => !isGone && tellReady(),
      (error) => !isGone && tellError(error),
    );
    return () => {
      isGone = true;
      stopMedia(stream);
    };
  }, [isActive, facing]);

  useImperativeHandle(ref, () => ({
    async takePhoto() {
      await opening.current;
      return photoOf(picture.current!);
    },
    async record(options) {
      const camera = await opening.current;
      return startRecording(camera!, options);
    },
  }));

  return (
    <View style={style}>
      <video
        ref={picture}
        muted
        playsInline
        style={{
          position: 'absolute',
          width: '100%',
          height: '100%',
          objectFit: 'cover',
          // As in a mirror.
          transform: facing === 'front' ? 'scaleX(-1)' : undefined,
        }}
      />
    </View>
  );
}
