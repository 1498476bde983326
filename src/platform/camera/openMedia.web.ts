/** Fails like a refusal on a page without encryption, where browsers offer no camera at all. */
export const openMedia = async (wanted: MediaStreamConstraints) => {
  if (!navigator.mediaDevices) throw new Error('No camera or microphone on this page');
  return navigator.mediaDevices.getUserMedia(wanted);
};

export const stopMedia = (stream: MediaStream | undefined) =>
  stream?.getTracks().forEach((track) => {
    track.stop();
    // The browser never lets go of a track that somebody listens to, nor of all that the listener knows.
    track.onended = null;
  });

export const devicePermission = async (name: 'camera' | 'microphone') => {
  const { state } = await navigator.permissions.query({ name });
  return { granted: state === 'granted', canAskAgain: state === 'prompt' };
};

/** A browser asks only by opening the device. */
export const askForDevice = async (wanted: MediaStreamConstraints) => {
  stopMedia(await openMedia(wanted));
  return true;
};
