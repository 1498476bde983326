import { createListeners } from '@/lib/listeners';
import { warnBg } from '@/lib/warnBg';
import { withTimeout } from '@/lib/withTimeout';
import type { CameraHandle, Recording } from '@/platform/camera/camera.types';
import { setRecordAudioMode } from '@/voice/audioSession';
import { takeTurn } from '@/voice/recording/takeTurn';

import { capturedPhotoDims, reachedVideoCap, type CapturedMedia } from './captured';
import { lockToCurrentOrientation } from './orientationLock';
import { discardOwnCopy } from '../uploads/assets';
import { videoDisplayDims } from '../uploads/frames';
import { fileSize } from '../uploads/transports';

export type CaptureState =
  | { phase: 'live' }
  /** A photo is being taken, or a recording begun or finished: the shutter has to wait. */
  | { phase: 'busy' }
  | { phase: 'recording'; seconds: number }
  | { phase: 'review'; media: CapturedMedia }
  /** What was sent stays to be seen until the window has gone. */
  | { phase: 'closed'; media?: CapturedMedia };

export interface Shot {
  camera: CameraHandle;
  mode: 'picture' | 'video';
  /** Unless it is allowed already. A video is recorded whatever the answer is. */
  askForMicrophone?: () => Promise<unknown>;
}

const TICK_MS = 100;
/** The camera's own limit lies behind ours and stops what we didn't. */
const SPARE_SECONDS = 3;
/** A camera that is gone may never tell that a recording has ended. */
const ENDS_MS = 5000;

/**
 * What the shutter does. Every step that waits looks afterwards whether the camera is still open, and takes
 * back what it began if not.
 */
export const createCapture = (maxVideoMs: number) => {
  const { subscribe, tell } = createListeners();
  let state: CaptureState = { phase: 'live' };
  let recording: Recording | undefined;
  let timer: ReturnType<typeof setInterval> | undefined;
  /** Gives the phone's sound and screen free again. */
  let restore = () => {};
  let hasLeftApp = false;
  /** Takes what is still being finished when the camera has closed; without it, nobody wants that. */
  let take: ((media: CapturedMedia) => void) | undefined;

  const become = (next: CaptureState) => {
    state = next;
    tell();
  };
  const isClosed = () => state.phase === 'closed';
  const isUnwanted = () => isClosed() || hasLeftApp;
  /** The end of a step that has led to nothing. */
  const goLive = () => {
    if (!isClosed()) become({ phase: 'live' });
  };

  const prepare = async () => {
    restore = await takeTurn();
    if (isUnwanted()) return;
    await setRecordAudioMode();
    if (!isUnwanted()) await lockToCurrentOrientation();
  };

  const review = (media: CapturedMedia) => {
    if (!isClosed()) become({ phase: 'review', media });
    else if (take) take(media);
    else discardOwnCopy(media.uri);
  };

  const takePhoto = async ({ camera }: Shot) => {
    become({ phase: 'busy' });
    try {
      const { uri, width, height, orientation } = await camera.takePhoto();
      review({ kind: 'image', uri, dims: capturedPhotoDims(width, height, orientation) });
    } catch (error) {
      warnBg('camera.takePhoto', error);
      goLive();
    }
  };

  const startVideo = async ({ camera, askForMicrophone }: Shot) => {
    become({ phase: 'busy' });
    try {
      await askForMicrophone?.();
      // The system's question counts as having left the app.
      hasLeftApp = false;
      if (isClosed()) return;
      await prepare();
      if (isUnwanted()) return giveUp();
      const begun = await camera.record({
        maxSeconds: Math.ceil(maxVideoMs / 1000) + SPARE_SECONDS,
      });
      if (!isUnwanted()) return follow(begun);
      throwAway(begun);
      goLive();
    } catch (error) {
      warnBg('camera.startVideo', error);
      giveUp();
    }
  };

  const giveUp = () => {
    restore();
    goLive();
  };

  const follow = (begun: Recording) => {
    recording = begun;
    const startedAt = performance.now();
    const tick = () => {
      const elapsed = Math.max(0, performance.now() - startedAt);
      if (reachedVideoCap(elapsed, maxVideoMs)) return void stopVideo();
      const seconds = Math.round(elapsed / 1000);
      if (state.phase !== 'recording' || state.seconds !== seconds) {
        become({ phase: 'recording', seconds });
      }
    };
    become({ phase: 'recording', seconds: 0 });
    timer = setInterval(tick, TICK_MS);
    // The camera may end it by itself.
    begun.finished.then(stopVideo, stopVideo);
  };

  /** The next recording, here or in a chat, waits for it. */
  const end = (ended: Recording) => {
    ended.stop();
    withTimeout(ended.finished, ENDS_MS).then(restore, restore);
    return ended.finished;
  };

  /** Nobody wants it any more. */
  const throwAway = (ended: Recording) =>
    void end(ended).then(
      (uri) => uri && discardOwnCopy(uri),
      () => {},
    );

  /** Once, whoever asks: the shutter, the limit, the camera or the app that is left. */
  const stopVideo = async () => {
    const ended = letGoOfRecording();
    if (!ended) return;
    become({ phase: 'busy' });
    try {
      const uri = await end(ended);
      if (!uri) return goLive();
      if (isClosed() && !take) return discardOwnCopy(uri);
      const [size, dims] = await Promise.all([
        fileSize(uri, 'camera.videoSize'),
        videoDisplayDims(uri),
      ]);
      review({ kind: 'video', uri, size, dims });
    } catch (error) {
      warnBg('camera.stopVideo', error);
      goLive();
    }
  };

  const letGoOfRecording = () => {
    const held = recording;
    recording = undefined;
    clearInterval(timer);
    return held;
  };

  return {
    subscribe,
    get: () => state,

    pressShutter(shot: Shot) {
      if (state.phase === 'recording') void stopVideo();
      else if (state.phase === 'live')
        void (shot.mode === 'picture' ? takePhoto : startVideo)(shot);
    },

    leaveApp() {
      hasLeftApp = true;
      void stopVideo();
    },

    retake() {
      if (state.phase !== 'review') return;
      discardOwnCopy(state.media.uri);
      become({ phase: 'live' });
    },

    /** Hands the file over, if need be as soon as it is finished. */
    handOver(to: (media: CapturedMedia) => void) {
      if (state.phase === 'review') {
        const { media } = state;
        become({ phase: 'closed', media });
        to(media);
      } else if (!isClosed()) {
        take = to;
        void stopVideo();
      }
    },

    close() {
      if (isClosed()) return;
      const held = letGoOfRecording();
      if (held) throwAway(held);
      if (state.phase === 'review') discardOwnCopy(state.media.uri);
      become({ phase: 'closed' });
    },
  };
};
