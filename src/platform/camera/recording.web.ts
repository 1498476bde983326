import { keepBlob } from '../blobFiles';
import type { Recording, RecordingOptions } from './camera.types';
import { openMedia, stopMedia } from './openMedia.web';

const typeFor = (codec: string) =>
  [`video/mp4;codecs=${codec}`, 'video/mp4', 'video/webm'].find((type) =>
    MediaRecorder.isTypeSupported(type),
  );

/** Records with tracks of its own, so that it doesn't depend on the view that shows the camera. */
export const startRecording = async (
  camera: MediaStream,
  { codec, maxSeconds }: RecordingOptions,
): Promise<Recording> => {
  const sound = await openMedia({ audio: true }).catch(() => undefined);
  const picture = camera.getVideoTracks().map((track) => track.clone());
  const tracks = new MediaStream([...picture, ...(sound?.getTracks() ?? [])]);
  try {
    const recorder = new MediaRecorder(tracks, { mimeType: typeFor(codec) });
    const stop = () => {
      if (recorder.state !== 'inactive') recorder.stop();
    };
    const limit = setTimeout(stop, maxSeconds * 1000);
    const finished = new Promise<string | undefined>((resolve, reject) => {
      const parts: Blob[] = [];
      recorder.ondataavailable = ({ data }) => void (data.size && parts.push(data));
      recorder.onerror = reject;
      recorder.onstop = () =>
        resolve(parts.length ? keepBlob(new Blob(parts, { type: 'video/mp4' })) : undefined);
    }).finally(() => {
      clearTimeout(limit);
      stopMedia(tracks);
    });
    finished.catch(() => {});
    recorder.start();
    return { finished, stop };
  } catch (error) {
    stopMedia(tracks);
    throw error;
  }
};
