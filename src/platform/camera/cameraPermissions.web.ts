import { createPermissionHook } from '../permission';
import { openMedia, stopMedia } from './openMedia.web';

/** A browser asks only by opening the device. */
const permissionFor = (name: 'camera' | 'microphone', wanted: MediaStreamConstraints) =>
  createPermissionHook(
    async () => {
      const { state } = await navigator.permissions.query({ name });
      return { granted: state === 'granted', canAskAgain: state === 'prompt' };
    },
    async () => stopMedia(await openMedia(wanted)),
  );

export const isCameraAllowed = async () => {
  const { state } = await navigator.permissions.query({ name: 'camera' });
  return state === 'granted';
};

export const askForCamera = async () => {
  stopMedia(await openMedia({ video: true }));
  return true;
};

export const useCameraPermission = permissionFor('camera', { video: true });
export const useMicrophonePermission = permissionFor('microphone', { audio: true });
