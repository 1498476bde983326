import { useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  Camera,
  type CameraRef,
  CommonResolutions,
  getAllCameraDevices,
  useCameraDevice,
  usePhotoOutput,
  useVideoOutput,
  VisionCamera,
  type Photo,
} from 'react-native-vision-camera';

import type { CameraViewProps } from './camera.types';
import { useIsNewestCamera } from './newestCamera';
import { startRecording } from './recording';

const PHOTO_QUALITY = 0.85;
/** Three minutes stay below the largest video that can be sent. */
const VIDEO = { targetBitRate: 8_000_000 };
const NOTE = {
  targetResolution: CommonResolutions.VGA_4_3,
  targetBitRate: 1_000_000,
  enablePersistentRecorder: true,
};

/** By the EXIF standard. */
const EXIF_ORIENTATION = { up: 1, down: 3, left: 6, right: 8 };

const isMicrophoneAllowed = () => VisionCamera.microphonePermissionStatus === 'authorized';

type Side = CameraViewProps['facing'];

/** Some tablets have only one camera. */
const sideFor = (facing: Side): Side => {
  const sides = getAllCameraDevices().map(({ position }) => position);
  const other = facing === 'front' ? 'back' : 'front';
  return !sides.includes(facing) && sides.includes(other) ? other : facing;
};

const save = async (photo: Photo) => {
  try {
    const uri = `file://${await photo.saveToTemporaryFileAsync()}`;
    const { width, height, orientation } = photo;
    return { uri, width, height, orientation: EXIF_ORIENTATION[orientation] };
  } finally {
    photo.dispose();
  }
};

/** Whether the camera is connected to what it is to record with. Whoever needs that waits here. */
const createConnection = () => {
  let outcome: { error?: Error } | undefined;
  let waiting: (() => void)[] = [];
  const settle = (next: typeof outcome) => {
    outcome = next;
    const all = waiting;
    waiting = [];
    all.forEach((go) => go());
  };
  return {
    begun: () => void (outcome = undefined),
    made: () => settle({}),
    failed: (error: Error) => {
      if (!outcome) settle({ error });
    },
    async established() {
      if (!outcome) await new Promise<void>((resolve) => waiting.push(resolve));
      if (outcome?.error) throw outcome.error;
    },
  };
};

export function CameraView({ style, ...props }: CameraViewProps) {
  const isNewest = useIsNewestCamera();
  return <View style={[styles.frame, style]}>{isNewest && <Viewfinder {...props} />}</View>;
}

function Viewfinder({
  ref,
  isActive,
  mode,
  flash = false,
  torch = false,
  onReady,
  onError,
  ...props
}: CameraViewProps) {
  const side = sideFor(props.facing);
  const [connection] = useState(createConnection);
  // Recording with sound fails as a whole without the permission.
  const [hasSound, setHasSound] = useState(isMicrophoneAllowed);
  const photo = usePhotoOutput({ containerFormat: 'jpeg', quality: PHOTO_QUALITY });
  const quality = mode === 'note' ? NOTE : VIDEO;
  const video = useVideoOutput({ ...quality, enableAudio: hasSound });
  const { camera, ...running } = useTorch(side, torch);
  const interruption = useInterruption((error) => onError?.(error));
  // With both at once many phones take small photos only.
  const output = mode === 'picture' ? photo : video;

  useEffect(() => connection.begun(), [connection, side, output]);
  useEffect(
    () => () => connection.failed(new Error('The camera is no longer wanted')),
    [connection],
  );
  const latestVideo = useRef(video);
  useLayoutEffect(() => void (latestVideo.current = video), [video]);

  useImperativeHandle(ref, () => ({
    async takePhoto() {
      await connection.established();
      return save(await photo.capturePhoto({ flashMode: flash ? 'on' : 'off' }, {}));
    },
    async record({ maxSeconds }) {
      if (isMicrophoneAllowed() !== hasSound) {
        connection.begun();
        setHasSound(!hasSound);
      }
      await connection.established();
      return startRecording(latestVideo.current, maxSeconds);
    },
  }));

  return (
    <Camera
      ref={camera}
      style={StyleSheet.absoluteFill}
      isActive={isActive}
      device={side}
      outputs={[output]}
      onStarted={() => {
        interruption.end();
        running.begin();
      }}
      onStopped={running.end}
      onInterruptionStarted={interruption.begin}
      onInterruptionEnded={interruption.end}
      // The other one is neither clipped nor moved along with what is around it.
      implementationMode="compatible"
      resizeMode="cover"
      onConfigured={() => {
        connection.made();
        onReady?.();
      }}
      onError={(error) => {
        connection.failed(error);
        onError?.(error);
      }}
    />
  );
}

/** A camera that stops forgets it, and one that stands still refuses it. */
const useTorch = (side: Side, isOn: boolean) => {
  const camera = useRef<CameraRef>(null);
  const hasTorch = useCameraDevice(side)?.hasTorch ?? false;
  /** Another one with each start. */
  const [running, setRunning] = useState<{ side: Side } | null>(null);
  useEffect(() => {
    if (running?.side !== side || !hasTorch) return;
    // Fails also when the next wish comes too soon. As an error of the camera, that would end a recording.
    camera.current?.controller?.setTorchMode(isOn ? 'on' : 'off').catch(() => {});
  }, [running, side, hasTorch, isOn]);
  return { camera, begin: () => setRunning({ side }), end: () => setRunning(null) };
};

const PATIENCE_MS = 1000;

/** The system tries to get a camera back that another app has taken: only one that stays away is lost. */
const useInterruption = (onLost: (error: Error) => void) => {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const end = () => clearTimeout(timer.current);
  useEffect(() => () => clearTimeout(timer.current), []);
  return {
    begin() {
      end();
      timer.current = setTimeout(() => onLost(new Error('The camera was taken away')), PATIENCE_MS);
    },
    end,
  };
};

const styles = StyleSheet.create({ frame: { overflow: 'hidden' } });
