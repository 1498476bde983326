import { warnBg } from '@/lib/warnBg';
import { fileSize } from '@/media/uploads/transports';
import { discardFile } from '@/platform/localFiles';
import {
  askForMicrophone,
  isMicrophoneAllowed,
  type MicrophoneTake,
  recordMicrophone,
} from '@/platform/microphone/microphone';

import { setPlaybackAudioMode, setRecordAudioMode } from '../audioSession';
import { buildWaveform, type LevelSample } from '../waveform';
import type { Recorder } from './takes';

const TICK_MS = 100;

/** The last take of any chat. The next one waits for it, and the phone's sound follows the last of them. */
let lastEnd: Promise<unknown> = Promise.resolve();

/** Asked once: the system ends the app when the user takes the permission back. */
let isAllowed = false;

/** Records one voice message at a time. No view owns it: a take under way outlasts its screen. */
export const createVoiceRecorder = (): Recorder => {
  let take: MicrophoneTake | null = null;
  let samples: LevelSample[] = [];
  let timer: ReturnType<typeof setInterval> | undefined;

  const discard = (uri: string) => {
    try {
      discardFile(uri);
    } catch (error) {
      warnBg('voiceRecorder.discard', error);
    }
  };

  /** The file, whose microphone is off from then on. */
  const end = async (tag: string) => {
    const ended = take;
    take = null;
    clearInterval(timer);
    try {
      return (await ended?.stop()) ?? null;
    } catch (error) {
      warnBg(tag, error);
      return null;
    } finally {
      void setPlaybackAudioMode();
    }
  };

  const endNow = (tag: string) => {
    const ending = end(tag);
    lastEnd = ending;
    return ending;
  };

  return {
    async start({ onElapsed, onLost }) {
      try {
        isAllowed ||= await isMicrophoneAllowed();
        if (!isAllowed) {
          isAllowed = await askForMicrophone();
          return isAllowed ? 'requested' : 'denied';
        }
        await lastEnd;
        await setRecordAudioMode();
        const started = await recordMicrophone(onLost);
        take = started;
        samples = [];
        timer = setInterval(() => {
          const { elapsedMs, db } = started.read();
          if (db !== undefined) samples.push({ atMs: elapsedMs, db });
          onElapsed(elapsedMs);
        }, TICK_MS);
        return 'started';
      } catch (error) {
        warnBg('voiceRecorder.start', error);
        await setPlaybackAudioMode();
        return 'denied';
      }
    },

    async stop() {
      const durationMs = Math.round(take?.read().elapsedMs ?? 0);
      const uri = await endNow('voiceRecorder.stop');
      if (!uri) return null;
      return {
        uri,
        durationMs,
        mime: 'audio/mp4',
        name: `voice-${durationMs}.m4a`,
        size: await fileSize(uri, 'voiceRecorder.size'),
        waveform: buildWaveform(samples, durationMs) ?? undefined,
      };
    },

    async cancel() {
      const uri = await endNow('voiceRecorder.cancel');
      if (uri) discard(uri);
    },

    discard,
  };
};
