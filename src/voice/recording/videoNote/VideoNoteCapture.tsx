import { useEffect, useSyncExternalStore } from 'react';

import { isCameraAllowed } from '@/platform/camera/cameraPermissions';
import { whenIdle } from '@/platform/whenIdle';
import { useLingering } from '@/ui/useLingering';

import { type CaptureSession, useTakes } from '../captureSession';
import { VideoNoteCaptureOverlay } from './VideoNoteCaptureOverlay';

/** Until what was shown has faded away. */
const FADE_MS = 200;

interface VideoNoteCaptureProps {
  capture: CaptureSession;
  /** A reviewed take is on its way. */
  onSent: () => void;
}

/** Over a whole screen with a composer: there only while a video note is recorded or reviewed. */
export function VideoNoteCapture({ capture, onSent }: VideoNoteCaptureProps) {
  const { camera } = capture;
  const isOpen = useSyncExternalStore(camera.subscribe, () => camera.get().phase !== 'off');
  const isReviewing = useTakes(capture, ({ review }) => review?.kind === 'videoNote');
  const isForVideo = useTakes(capture, ({ mode }) => mode === 'video');
  useEffect(() => {
    // A phone needs a moment before it can open its first camera.
    if (isForVideo) whenIdle(() => void isCameraAllowed());
  }, [isForVideo]);
  const isThere = useLingering(isOpen || isReviewing, FADE_MS);
  return isThere && <VideoNoteCaptureOverlay capture={capture} onSent={onSent} />;
}
