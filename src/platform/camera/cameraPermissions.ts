/*
 * Turns the camera library's permission statuses into the two flags that the hooks work with, for
 * the camera and the microphone alike.
 */
import { VisionCamera, type PermissionStatus } from 'react-native-vision-camera';

import { createPermissionHook } from '../permission';

/**
 * Every status but these two gives false twice: neither allowed nor worth asking about again.
 */
const permission = (status: PermissionStatus) => ({
  granted: status === 'authorized',
  canAskAgain: status === 'not-determined',
});

export const isCameraAllowed = async () => permission(VisionCamera.cameraPermissionStatus).granted;

/** Shows the system's question, unless the user has refused for good. */
export const askForCamera = () => VisionCamera.requestCameraPermission();

export const useCameraPermission = createPermissionHook(
  () => permission(VisionCamera.cameraPermissionStatus),
  askForCamera,
);

export const useMicrophonePermission = createPermissionHook(
  () => permission(VisionCamera.microphonePermissionStatus),
  () => VisionCamera.requestMicrophonePermission(),
);
