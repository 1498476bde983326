import { VisionCamera, type PermissionStatus } from 'react-native-vision-camera';

import { createPermissionHook } from '../permission';

const permission = (status: PermissionStatus) => ({
  granted: status === 'authorized',
  canAskAgain: status === 'not-determined',
});

export const useCameraPermission = createPermissionHook(
  () => permission(VisionCamera.cameraPermissionStatus),
  () => VisionCamera.requestCameraPermission(),
);

export const useMicrophonePermission = createPermissionHook(
  () => permission(VisionCamera.microphonePermissionStatus),
  () => VisionCamera.requestMicrophonePermission(),
);
