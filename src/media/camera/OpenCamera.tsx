/*
 * Runs the camera from the first live picture to the decision about what was taken. One capture
 * object from `createCapture` holds the phase, and this component only subscribes to it and
 * forwards presses, the closing window, the app's background state and calls. `Viewfinder` stays
 * mounted throughout, and `CapturePreview` lies over it as soon as the state carries media.
 * Sending must go through `handOver` before `onClose`, since closing a capture in review discards
 * its file.
 */
import { use, useContext, useEffect, useState, useSyncExternalStore } from 'react';
import { AppState, StyleSheet, View } from 'react-native';

import { selectIsInCall } from '@/calls/selectors';
import { useAppSelector } from '@/store/hooks';
import { untilLogout } from '@/store/sameSession';
import { useJustOpened } from '@/ui/layout/JustOpened';
import { useMakingWay } from '@/ui/makingWay';
import { OutOfSightContext } from '@/ui/useIsInForeground';
import { ClosingContext } from '@/ui/window/openWindows';

import type { CameraCaptureProps } from './CameraCapture';
import { createCapture } from './capture';
import { capturedToPicked } from './captured';
import { CapturePreview } from './CapturePreview';
import { Viewfinder, type CameraSettings } from './Viewfinder';
import { discardOwnCopy } from '../uploads/assets';

type OpenCameraProps = Omit<CameraCaptureProps, 'visible'>;

/** The live picture, or what was taken until the user has decided about it. */
export function OpenCamera({ allowVideo, maxVideoMs, onCapture, onClose }: OpenCameraProps) {
  // Made once for the life of the component, so a later change of `maxVideoMs` has no effect on
  // it.
  const [capture] = useState(() => createCapture(maxVideoMs));
  const state = useSyncExternalStore(capture.subscribe, capture.get);
  const [settings, setSettings] = useState<CameraSettings>({
    facing: 'back',
    mode: 'picture',
    flash: false,
  });

  const isWindowClosing = useContext(ClosingContext);
  // Ends the capture as soon as the window begins to close. The cleanup below covers an unmount
  // without that; a second `close` returns early.
  useEffect(() => {
    if (isWindowClosing) capture.close();
  }, [isWindowClosing, capture]);
  useEffect(() => () => capture.close(), [capture]);
  useEffect(() => {
    const listener = AppState.addEventListener('change', (appState) => {
      if (appState === 'background') capture.leaveApp();
    });
    return () => listener.remove();
  }, [capture]);

  const isOutOfSight = use(OutOfSightContext);
  const isInCall = useAppSelector(selectIsInCall);
  // A call stops a running recording just as leaving the app does; what was recorded goes on to
  // review.
  useEffect(() => {
    if (isInCall) capture.leaveApp();
  }, [isInCall, capture]);

  const close = () => {
    capture.close();
    onClose();
  };
  // The session is noted at the press, because a video still being finished arrives later. If the
  // user has logged out by then, the file is discarded and not passed on.
  const send = () => {
    const stillSame = untilLogout();
    capture.handOver((media) => {
      if (stillSame()) onCapture(capturedToPicked(media));
      else discardOwnCopy(media.uri);
    });
    onClose();
  };
  // What was taken isn't lost.
  useMakingWay(send);

  // Also set in the closed phase after sending, so the preview stays on screen while the window
  // goes; it no longer plays then.
  const media = 'media' in state ? state.media : undefined;
  return (
    // What was taken has its buttons where others were a moment ago.
    <View style={styles.fill} {...useJustOpened(media)}>
      <Viewfinder
        state={state}
        settings={settings}
        allowVideo={allowVideo}
        onChange={(change) => setSettings({ ...settings, ...change })}
        onShutter={capture.pressShutter}
        onClose={close}
      />
      {media && (
        <CapturePreview
          media={media}
          isPlaying={state.phase === 'review' && !isOutOfSight}
          onRetake={capture.retake}
          onSend={send}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({ fill: StyleSheet.absoluteFill });
