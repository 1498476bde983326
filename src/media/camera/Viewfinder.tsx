/*
 * Shows the camera's live picture with its controls and turns a press of the shutter into a
 * `Shot`. The settings and the phase come from the parent; only the camera's handle, its readiness
 * and the foreground state are kept here. The camera runs while it is needed and is switched off
 * once something is in review or the capture is closed.
 */
import { useEffect, useRef, useState } from 'react';
import { AppState, StyleSheet } from 'react-native';

import { warnBg } from '@/lib/warnBg';
import type { CameraHandle, CameraViewProps } from '@/platform/camera/camera.types';
import { useMicrophonePermission } from '@/platform/camera/cameraPermissions';
import { CameraView } from '@/platform/camera/CameraView';

import { CameraControls } from './CameraControls';
import type { CaptureState, Shot } from './capture';

export interface CameraSettings {
  facing: CameraViewProps['facing'];
  mode: 'picture' | 'video';
  flash: boolean;
}

export interface ViewfinderProps {
  state: CaptureState;
  settings: CameraSettings;
  allowVideo: boolean;
  onChange: (change: Partial<CameraSettings>) => void;
  /**
   * `CameraControls` doesn't get this one: `shoot` replaces it after the props are spread, and
   * adds the camera and the mode.
   */
  onShutter: (shot: Shot) => void;
  onClose: () => void;
}

export function Viewfinder(props: ViewfinderProps) {
  const { state, settings, onShutter } = props;
  const { facing, mode, flash } = settings;
  const camera = useRef<CameraHandle>(null);
  // Set by the camera's first `onReady` and not taken back here.
  const [isReady, setReady] = useState(false);
  const isInForeground = useIsInForeground();
  const [microphone, askForMicrophone] = useMicrophonePermission();
  const isOver = state.phase === 'review' || state.phase === 'closed';
  // The system's question about the microphone covers the app for a moment, too.
  const isNeeded = isInForeground || state.phase === 'busy';

  // A press before the camera is ready does nothing. While the permission is still unknown, the
  // question is passed along as if it weren't granted. For a photo it is passed too, but
  // `takePhoto` doesn't use it.
  const shoot = () => {
    if (!isReady || !camera.current) return;
    const ask = microphone?.granted ? undefined : askForMicrophone;
    onShutter({ camera: camera.current, mode, askForMicrophone: ask });
  };

  return (
    <>
      <CameraView
        ref={camera}
        isActive={isNeeded && !isOver}
        facing={facing}
        mode={mode}
        flash={flash}
        torch={flash && mode === 'video'}
        onReady={() => setReady(true)}
        onError={(error) => warnBg('camera', error)}
        style={StyleSheet.absoluteFill}
      />
      {!('media' in state) && (
        <CameraControls
          {...props}
          isMute={microphone !== undefined && !microphone.granted && !microphone.canAskAgain}
          onShutter={shoot}
        />
      )}
    </>
  );
}

/** In the background the camera belongs to other apps. */
const useIsInForeground = () => {
  // Only `background` counts as gone; `inactive` leaves the camera on.
  const [isInForeground, setInForeground] = useState(AppState.currentState !== 'background');
  useEffect(() => {
    const listener = AppState.addEventListener('change', (state) =>
      setInForeground(state !== 'background'),
    );
    return () => listener.remove();
  }, []);
  return isInForeground;
};
