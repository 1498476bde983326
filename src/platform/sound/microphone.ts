import {
  AudioModule,
  getRecordingPermissionsAsync,
  RecordingPresets,
  requestRecordingPermissionsAsync,
} from 'expo-audio';

import { discardFile } from '../files/localFiles';

export interface MicrophoneTake {
  read(): {
    elapsedMs: number;
    /** How loud it is now; 0 is full scale. */
    db?: number;
  };
  /** Switches the microphone off, whatever happens. Gives the file, MPEG-4 sound, if it can be played. */
  stop(): Promise<string | null>;
}

const { android, ...preset } = RecordingPresets.HIGH_QUALITY;
/** The recorder itself takes them flat. */
const OPTIONS = {
  ...preset,
  ...android,
  isMeteringEnabled: true,
  audioSource: 'voice_communication',
};

export const isMicrophoneAllowed = async () => (await getRecordingPermissionsAsync()).granted;

/** Shows the system's question, unless the user has refused for good. */
export const askForMicrophone = async () => (await requestRecordingPermissionsAsync()).granted;

/** Records from the moment in which it resolves. `onLost` is told when something else ends it. */
export const recordMicrophone = async (onLost: () => void): Promise<MicrophoneTake> => {
  // eslint-disable-next-line import/namespace -- it takes the module for a type of the same name
  const recorder = new AudioModule.AudioRecorder(OPTIONS);
  let isStopped = false;
  recorder.addListener('recordingStatusUpdate', ({ isFinished }) => {
    if (isFinished && !isStopped) onLost();
  });

  const stop = async () => {
    isStopped = true;
    const { uri } = recorder;
    try {
      // Typed as nothing: the file's address is missing when the system couldn't finish it.
      const ended = (await recorder.stop()) as unknown as { url?: string } | undefined;
      if (ended?.url) return ended.url;
      if (uri) discardFile(uri);
      return null;
    } finally {
      recorder.release();
    }
  };

  try {
    await recorder.prepareToRecordAsync();
    recorder.record();
  } catch (error) {
    const empty = await stop().catch(() => null);
    if (empty) discardFile(empty);
    throw error;
  }
  const startedAt = performance.now();
  return {
    // The recorder's own time jumps with the phone's clock.
    read: () => ({ elapsedMs: performance.now() - startedAt, db: recorder.getStatus().metering }),
    stop,
  };
};
