/*
 * Records the microphone as MPEG-4 sound and measures its loudness meanwhile. One stream feeds
 * both the recorder and the meter. The file comes by way of `finished`, which settles in the
 * recorder's `onstop`, whether `stop` was called or the recording ended by itself.
 */
import type { MicrophoneTake } from './microphone';
import { askForDevice, devicePermission, openMedia, stopMedia } from '../camera/openMedia.web';
import { keepBlob } from '../files/blobFiles';

const TYPES = ['audio/mp4;codecs=mp4a.40.2', 'audio/mp4'];

export const isMicrophoneAllowed = async () => (await devicePermission('microphone')).granted;

export const askForMicrophone = () => askForDevice({ audio: true });

/** Reads how loud the sound is, from 0 down. */
const createMeter = (stream: MediaStream) => {
  const context = new AudioContext();
  const analyser = context.createAnalyser();
  context.createMediaStreamSource(stream).connect(analyser);
  const sound = new Float32Array(analyser.fftSize);
  return {
    db() {
      analyser.getFloatTimeDomainData(sound);
      // The mean of the squares: a steady 0.1 gives 0.01 and so -20 dB; complete silence gives
      // -Infinity.
      const power = sound.reduce((sum, value) => sum + value * value, 0) / sound.length;
      return 10 * Math.log10(power);
    },
    close: () => void context.close(),
  };
};

export const recordMicrophone = async (onLost: () => void): Promise<MicrophoneTake> => {
  const stream = await openMedia({ audio: true });
  try {
    const mimeType = TYPES.find((type) => MediaRecorder.isTypeSupported(type));
    if (!mimeType) throw new Error('This browser records no MPEG-4 sound');
    const recorder = new MediaRecorder(stream, { mimeType });
    const parts: Blob[] = [];
    let isStopped = false;
    const finished = new Promise<string | null>((resolve) => {
      // Empty pieces are left out, so a take without any data gives null instead of an empty file.
      recorder.ondataavailable = ({ data }) => void (data.size && parts.push(data));
      recorder.onstop = () => {
        resolve(parts.length ? keepBlob(new Blob(parts, { type: 'audio/mp4' })) : null);
        // By itself, when the microphone is gone or the sound can't be written.
        if (!isStopped) onLost();
      };
    });
    recorder.start();
    const startedAt = performance.now();
    const meter = createMeter(stream);
    return {
      read: () => ({ elapsedMs: performance.now() - startedAt, db: meter.db() }),
      stop() {
        // Set before the recorder stops, or `onstop` would report a wanted end as a loss.
        isStopped = true;
        // A recorder that ended by itself is inactive already; `finished` still gives what it had
        // recorded.
        if (recorder.state !== 'inactive') recorder.stop();
        stopMedia(stream);
        meter.close();
        return finished;
      },
    };
  } catch (error) {
    // The caller gets no take to stop when this fails, so the microphone would stay on.
    stopMedia(stream);
    throw error;
  }
};
