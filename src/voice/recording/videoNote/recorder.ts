import { captureCallDiag } from '@/lib/clientLog';
import { config } from '@/lib/config';
import { createListeners } from '@/lib/listeners';
import { warnBg } from '@/lib/warnBg';
import { withTimeout } from '@/lib/withTimeout';
import { lockToCurrentOrientation } from '@/media/camera/orientationLock';
import { discardOwnCopy } from '@/media/uploads/assets';
import { fileSize } from '@/media/uploads/transports';
import type { CameraHandle, CameraViewProps, Recording } from '@/platform/camera/camera.types';
import { askForCamera, isCameraAllowed } from '@/platform/camera/cameraPermissions';
import { isCameraLent } from '@/platform/camera/newestCamera';
import { askForMicrophone, isMicrophoneAllowed } from '@/platform/sound/microphone';

import { setRecordAudioMode } from '../../audioSession';
import type { Recorder, TakeWatch } from '../takes';
import { takeTurn } from '../takeTurn';

const TICK_MS = 100;
const OPENS_MS = 2000;
/** For the first picture of a recording, and for the end of its file. */
const RECORDER_MS = 5000;
/** The camera's own limit lies behind ours and stops what we didn't. */
const SPARE_MS = 5000;

interface NoteCameraState {
  /** "opening" until it records, "ending" until the file is there. */
  phase: 'off' | 'opening' | 'recording' | 'ending';
  /** Each has a camera view of its own. */
  take: number;
  facing: CameraViewProps['facing'];
  /** The user's choice, for the camera at the back. */
  torch: boolean;
}

interface Running {
  recording: Recording;
  startedAt: number;
  endedAt?: number;
}

/** Asked for once: the system ends the app when the user takes a permission back. */
let isAllowed = false;

const areBothAllowed = async () => (await isCameraAllowed()) && (await isMicrophoneAllowed());
const askForBoth = async () =>
  ((await isCameraAllowed()) || (await askForCamera())) &&
  ((await isMicrophoneAllowed()) || (await askForMicrophone()));

/** It may still come when nobody waits for it any more. */
const drop = async (recording: Promise<Recording>) => {
  try {
    const { finished, stop } = await recording;
    stop();
    const uri = await finished;
    if (uri) discardOwnCopy(uri);
  } catch {
    // Then there is nothing to drop.
  }
};

const report = (message: string, context: Record<string, unknown>) =>
  captureCallDiag('warn', `circle:${message}`, context);
const reportFailure = (message: string, error: unknown) => {
  warnBg(`videoNoteRecorder.${message}`, error);
  report(message, { detail: error instanceof Error ? error.message : String(error) });
};

/**
 * Records one video note at a time. It says when the camera is to be shown, and a view shows it; the take
 * itself belongs to no view and outlasts its screen.
 */
export const createVideoNoteRecorder = () => {
  const { subscribe, tell } = createListeners();
  let state: NoteCameraState = { phase: 'off', take: 0, facing: 'front', torch: false };
  let running: Running | null = null;
  let endTurn = () => {};
  let timer: ReturnType<typeof setInterval> | undefined;
  let watch: TakeWatch | undefined;
  let opening = { done: (_camera: CameraHandle) => {}, failed: (_error: unknown) => {} };

  const change = (changes: Partial<NoteCameraState>) => {
    state = { ...state, ...changes };
    tell();
  };

  const openCamera = () => {
    const opened = new Promise<CameraHandle>((done, failed) => (opening = { done, failed }));
    change({ phase: 'opening', take: state.take + 1 });
    const late = new Promise<null>((resolve) => setTimeout(resolve, OPENS_MS, null));
    return Promise.race([opened, late]);
  };

  /** A camera that is taken away now would leave the recording waiting for its first picture. */
  const record = async (camera: CameraHandle) => {
    const lost = new Promise<never>((_, failed) => (opening = { done: () => {}, failed }));
    const recording = camera.record({
      maxSeconds: (config.maxVideoNoteDurationMs + SPARE_MS) / 1000,
      side: config.videoNoteDimension,
    });
    try {
      return await withTimeout(Promise.race([recording, lost]), RECORDER_MS);
    } catch (error) {
      void drop(recording);
      throw error;
    }
  };

  /** After a start that led to nothing. */
  const giveUp = () => {
    change({ phase: 'off' });
    endTurn();
  };

  const follow = (recording: Recording) => {
    const own: Running = { recording, startedAt: performance.now() };
    running = own;
    timer = setInterval(() => watch?.onElapsed(performance.now() - own.startedAt), TICK_MS);
    const ended = () => {
      own.endedAt = performance.now();
      if (running === own) watch?.onLost();
    };
    recording.finished.then(ended, ended);
  };

  const finish = async (ended: Running | null) => {
    try {
      ended?.recording.stop();
      return ended && (await withTimeout(ended.recording.finished, RECORDER_MS));
    } catch (error) {
      reportFailure('settleFailed', error);
      if (ended) void drop(Promise.resolve(ended.recording));
      return null;
    } finally {
      endTurn();
    }
  };

  const recorder: Recorder = {
    minMs: config.minVideoNoteDurationMs,
    maxMs: config.maxVideoNoteDurationMs,

    async start(watching) {
      // To a call, which goes on.
      if (isCameraLent()) return 'denied';
      watch = watching;
      try {
        isAllowed ||= await areBothAllowed();
        if (!isAllowed) {
          isAllowed = await askForBoth();
          return isAllowed ? 'requested' : 'denied';
        }
        endTurn = await takeTurn();
        const isPrepared = Promise.all([setRecordAudioMode(), lockToCurrentOrientation()]);
        const camera = await openCamera();
        await isPrepared;
        if (!camera) {
          report('notReady', { ms: OPENS_MS });
          giveUp();
          return 'requested';
        }
        change({ phase: 'recording' });
        follow(await record(camera));
        return 'started';
      } catch (error) {
        reportFailure('startFailed', error);
        isAllowed = false;
        giveUp();
        return 'denied';
      }
    },

    async stop() {
      const ended = running;
      running = null;
      clearInterval(timer);
      const now = performance.now();
      const durationMs = ended ? Math.round((ended.endedAt ?? now) - ended.startedAt) : 0;
      change({ phase: 'ending' });
      const uri = await finish(ended);
      const size = uri ? await fileSize(uri, 'videoNoteRecorder.size') : undefined;
      change({ phase: 'off' });
      if (!uri) {
        report('emptyTake', { uiElapsedMs: durationMs, nativeDurationMs: null, hasUri: false });
        return null;
      }
      return {
        kind: 'videoNote',
        uri,
        durationMs,
        mime: 'video/mp4',
        name: `circle-${durationMs}.mp4`,
        size,
        dimension: config.videoNoteDimension,
      };
    },
  };

  return {
    ...recorder,
    camera: {
      subscribe,
      get: () => state,
      /** From the view, which shows the camera from now on. */
      opened: (camera: CameraHandle) => opening.done(camera),
      /** Nobody shows it any more, so that it won't open. */
      gone: () => opening.failed(new Error('The screen is gone')),
      failed(error: unknown) {
        reportFailure('cameraError', error);
        opening.failed(error);
        if (running) watch?.onLost();
      },
      toggleFacing() {
        if (running) change({ facing: state.facing === 'front' ? 'back' : 'front' });
      },
      toggleTorch: () => change({ torch: !state.torch }),
    },
  };
};

export type NoteCamera = ReturnType<typeof createVideoNoteRecorder>['camera'];
