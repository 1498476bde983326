import type { Recording, RecordingOptions } from './camera.types';
import { openMedia, stopMedia } from './openMedia.web';
import { keepBlob } from '../files/blobFiles';

/** The first is what phones write by themselves. */
const TYPES = ['video/mp4;codecs=avc1', 'video/mp4', 'video/webm'];

interface Options extends RecordingOptions {
  quality?: MediaRecorderOptions & { videoKeyFrameIntervalDuration: number };
  /** Fails without a microphone. */
  needsSound?: boolean;
}

/** Takes the track over, so that it doesn't depend on the view that shows the camera. */
export const startRecording = async (
  picture: MediaStreamTrack,
  { maxSeconds, quality, needsSound }: Options,
): Promise<Recording> => {
  const sound = await openMedia({ audio: true }).catch((error) => {
    if (!needsSound) return undefined;
    picture.stop();
    throw error;
  });
  const tracks = new MediaStream([picture, ...(sound?.getTracks() ?? [])]);
  try {
    const mimeType = TYPES.find((type) => MediaRecorder.isTypeSupported(type));
    const recorder = new MediaRecorder(tracks, { ...quality, mimeType });
    const stop = () => {
      if (recorder.state !== 'inactive') recorder.stop();
    };
    const limit = setTimeout(stop, maxSeconds * 1000);
    let hasPicture = false;
    const finished = new Promise<string | undefined>((resolve, reject) => {
      const parts: Blob[] = [];
      recorder.ondataavailable = ({ data }) => void (data.size && parts.push(data));
      recorder.onerror = reject;
      recorder.onstop = () =>
        resolve(hasPicture ? keepBlob(new Blob(parts, { type: 'video/mp4' })) : undefined);
    }).finally(() => {
      clearTimeout(limit);
      stopMedia(tracks);
    });
    finished.catch(() => {});
    // Each ends by itself when its device is gone.
    for (const track of tracks.getTracks()) track.onended = stop;
    // With the first picture; a slow device encodes it late, and what is stopped earlier has none.
    const begun = new Promise<void>((resolve) => {
      recorder.onstart = () => {
        hasPicture = recorder.state === 'recording';
        resolve();
      };
    });
    recorder.start();
    await Promise.race([begun, finished]);
    return { finished, stop };
  } catch (error) {
    stopMedia(tracks);
    throw error;
  }
};
