/*
 * Records voice messages to a file and samples their loudness for a waveform. A start settles the
 * permission, takes its turn, sets the audio mode and only then opens the microphone; a timer then
 * reports the time and gathers levels until the stop.
 */
import { config } from '@/lib/config';
import { warnBg } from '@/lib/warnBg';
import { fileSize } from '@/media/uploads/transports';
import {
  askForMicrophone,
  isMicrophoneAllowed,
  type MicrophoneTake,
  recordMicrophone,
} from '@/platform/sound/microphone';

import { setRecordAudioMode } from '../audioSession';
import { buildWaveform, type LevelSample } from '../waveform';
import type { Recorder } from './takes';
import { takeTurn } from './takeTurn';

const TICK_MS = 100;

/** Not asked again until a take fails to start: the answer takes a moment, and somebody is speaking. */
let isAllowed = false;

/** Records one voice message at a time. No view owns it: a take under way outlasts its screen. */
export const createVoiceRecorder = (): Recorder => {
  let take: MicrophoneTake | null = null;
  let endTurn = () => {};
  let samples: LevelSample[] = [];
  let timer: ReturnType<typeof setInterval> | undefined;

  /** The file, whose microphone is off from then on. */
  const end = async () => {
    const ended = take;
    // Cleared before the wait, so that a second stop meanwhile finds no take and gets null.
    take = null;
    clearInterval(timer);
    try {
      return (await ended?.stop()) ?? null;
    } catch (error) {
      warnBg('voiceRecorder.stop', error);
      return null;
    } finally {
      endTurn();
    }
  };

  return {
    minMs: config.minAudioDurationMs,
    maxMs: config.maxAudioDurationMs,

    async start({ onElapsed, onLost }) {
      try {
        isAllowed ||= await isMicrophoneAllowed();
        if (!isAllowed) {
          isAllowed = await askForMicrophone();
          // Even a yes starts no take in this call; the caller has to start again.
          return isAllowed ? 'requested' : 'denied';
        }
        endTurn = await takeTurn();
        await setRecordAudioMode();
        const started = await recordMicrophone(onLost);
        take = started;
        samples = [];
        timer = setInterval(() => {
          const { elapsedMs, db } = started.read();
          // A reading without a level still moves the clock but adds no sample.
          if (db !== undefined) samples.push({ atMs: elapsedMs, db });
          onElapsed(elapsedMs);
        }, TICK_MS);
        return 'started';
      } catch (error) {
        warnBg('voiceRecorder.start', error);
        isAllowed = false;
        endTurn();
        return 'denied';
      }
    },

    async stop() {
      // Read before the end, which clears the take; afterwards the length would be 0. It names the
      // file too: 1499.6 ms gives voice-1500.m4a.
      const durationMs = Math.round(take?.read().elapsedMs ?? 0);
      const uri = await end();
      if (!uri) return null;
      return {
        kind: 'audio',
        uri,
        durationMs,
        mime: 'audio/mp4',
        name: `voice-${durationMs}.m4a`,
        size: await fileSize(uri, 'voiceRecorder.size'),
        waveform: buildWaveform(samples, durationMs) ?? undefined,
      };
    },
  };
};
