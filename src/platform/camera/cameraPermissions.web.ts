/*
 * Looks permissions up in the browser, which answers asynchronously, and asks by opening the
 * device for a moment.
 */
import { createPermissionHook } from '../permission';
import { askForDevice, devicePermission } from './openMedia.web';

export const isCameraAllowed = async () => (await devicePermission('camera')).granted;

/**
 * A refusal rejects; it never resolves to false.
 */
export const askForCamera = () => askForDevice({ video: true });

export const useCameraPermission = createPermissionHook(
  () => devicePermission('camera'),
  askForCamera,
);

export const useMicrophonePermission = createPermissionHook(
  () => devicePermission('microphone'),
  () => askForDevice({ audio: true }),
);
