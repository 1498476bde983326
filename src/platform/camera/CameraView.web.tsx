import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import { View } from 'react-native';

import type { CameraViewProps } from './camera.types';
import { useIsCameraLent } from './newestCamera';
import { openMedia, stopMedia } from './openMedia.web';
import { startRecording } from './recording.web';
import { squareTrack } from './squareTrack.web';
import { keepBlob } from '../files/blobFiles';

const SIZE = { width: { ideal: 1920 }, height: { ideal: 1080 } };
const NOTE_SIZE = { width: { ideal: 640 }, height: { ideal: 480 } };
const NOTE_QUALITY = {
  videoBitsPerSecond: 1_000_000,
  // What is cut off stays in the file as far back as the last whole picture, and nobody is to get that.
  videoKeyFrameIntervalDuration: 500,
};
const PHOTO_QUALITY = 0.85;

const photoOf = async (picture: HTMLVideoElement) => {
  const [width, height] = [picture.videoWidth, picture.videoHeight];
  // One in the page would put the work off until the browser has nothing else to do.
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext('2d')!.drawImage(picture, 0, 0);
  const blob = await canvas.convertToBlob({ type: 'image/jpeg', quality: PHOTO_QUALITY });
  return { uri: keepBlob(blob), width, height };
};

/** The browser's camera. It has no flash. */
export function CameraView({
  ref,
  facing,
  mode,
  onReady,
  onError,
  style,
  ...props
}: CameraViewProps) {
  const isLent = useIsCameraLent();
  const isActive = props.isActive && !isLent;
  const picture = useRef<HTMLVideoElement>(null);
  const size = mode === 'note' ? NOTE_SIZE : SIZE;
  const opening = useRef<Promise<MediaStream>>(undefined);
  const tellReady = useEffectEvent(() => onReady?.());
  const tellError = useEffectEvent((error: unknown) => onError?.(error));

  useEffect(() => {
    const element = picture.current;
    if (!isActive || !element) return;
    let isGone = false;
    let stream: MediaStream | undefined;
    const open = async () => {
      const facingMode = facing === 'front' ? 'user' : 'environment';
      stream = await openMedia({ video: { facingMode, ...size } });
      if (isGone) {
        stopMedia(stream);
        throw new Error('The camera is no longer wanted');
      }
      // Not told when this view itself stops it.
      stream.getVideoTracks()[0].onended = () => tellError(new Error('The camera is gone'));
      element.srcObject = stream;
      await element.play();
      return stream;
    };
    opening.current = open();
    opening.current.then(
      () => !isGone && tellReady(),
      (error) => !isGone && tellError(error),
    );
    return () => {
      isGone = true;
      // Or it would turn black.
      element.pause();
      stopMedia(stream);
    };
  }, [isActive, facing, size]);

  useImperativeHandle(ref, () => ({
    async takePhoto() {
      await opening.current;
      return photoOf(picture.current!);
    },
    async record(options) {
      const camera = (await opening.current)!;
      if (mode !== 'note') return startRecording(camera.getVideoTracks()[0].clone(), options);
      const track = squareTrack(picture.current!, options.side!);
      return startRecording(track, { ...options, quality: NOTE_QUALITY, needsSound: true });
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
          // As in a mirror. What is recorded isn't turned: others see the user as they are.
          transform: facing === 'front' ? 'scaleX(-1)' : undefined,
        }}
      />
    </View>
  );
}
