import { createListeners } from '@/lib/listeners';
import { warnBg } from '@/lib/warnBg';

import { clipDestination, type TakeEnd, takeEndRelease } from './clipDestination';
import type { HoldOutcome } from './holdGesture';
import { createVoiceHoldMachine } from './holdMachine';
import type { TrimWindow } from './trimming';

/** A finished take. */
export interface RecordedClip {
  uri: string;
  durationMs: number;
  mime: string;
  name: string;
  size?: number;
  waveform?: number[];
}

/** "requested": the user has just been asked for permission, and the finger is gone. */
export type StartOutcome = 'started' | 'requested' | 'denied';

export interface Recorder {
  /** Until the take ends: how long it is, and whether the microphone was taken away. */
  start(watch: { onElapsed(ms: number): void; onLost(): void }): Promise<StartOutcome>;
  stop(): Promise<RecordedClip | null>;
  cancel(): Promise<void>;
  discard(uri: string): void;
}

export interface TakesHost {
  recorder: Recorder;
  minMs: number;
  maxMs: number;
  trim(clip: RecordedClip, window: TrimWindow): Promise<RecordedClip>;
  /** False once the chat has been deleted or the user has logged out: then no clip may outlast them. */
  isWanted(): boolean;
  /** The finger has slid far enough to cancel. */
  isSlidAway(): boolean;
  setRecording(isOn: boolean): void;
  /** Leaves it among the attachments of the chat. */
  stage(clip: RecordedClip): void;
  hint(text: string): void;
}

export interface TakesState {
  /** From the start, before the microphone is on, until the clip is where it belongs. */
  isRecording: boolean;
  /** It goes on without a finger. */
  isLocked: boolean;
  isHeld: boolean;
  /** A start is under way, or a press waits for the last take. */
  isEngaged: boolean;
  /** Listened to and trimmed before it is sent. */
  review: RecordedClip | null;
  elapsedMs: number;
}

const IDLE: TakesState = {
  isRecording: false,
  isLocked: false,
  isHeld: false,
  isEngaged: false,
  review: null,
  elapsedMs: 0,
};

/**
 * The takes of one chat, from the press to the message. They don't depend on any view: one that is running,
 * being finished or trimmed when its composer goes ends up among the attachments of the chat.
 */
export const createTakes = (host: TakesHost) => {
  const { recorder, minMs, maxMs } = host;
  const { subscribe, tell } = createListeners();
  let state = IDLE;
  /** Sends what is staged. There is none without a composer. */
  let send: (() => void) | null = null;
  /** What has been asked for while the take is being finished; nothing at any other time. */
  let late: ReturnType<typeof takeEndRelease> | null = null;
  /** Of the last press, and of the take that one has started. */
  let isPressAccessible = false;
  let isAccessible = false;

  const change = (changes: Partial<TakesState>) => {
    state = { ...state, ...changes };
    tell();
  };

  const over = () => {
    change({ isRecording: false, isLocked: false, elapsedMs: 0 });
    host.setRecording(false);
  };

  const startRecorder = async () => {
    try {
      return await recorder.start({
        onElapsed(elapsedMs) {
          change({ elapsedMs });
          if (elapsedMs >= maxMs) void finish(!host.isSlidAway());
        },
        onLost: () => end('interrupted'),
      });
    } catch {
      return 'denied';
    }
  };

  const start = async () => {
    isAccessible = isPressAccessible;
    // Nobody holds what a screen reader starts, so it is locked and looks so.
    change({ isRecording: true, isLocked: isAccessible });
    host.setRecording(true);
    const outcome = await startRecorder();
    if (outcome === 'started') return;
    over();
    if (outcome === 'denied') {
      warnBg('voiceRecord', 'microphone unavailable or permission denied');
    } else if (!machine.hasQueuedPress()) {
      host.hint(isAccessible ? 'Нажмите ещё раз, чтобы начать запись' : 'Удерживайте для записи');
    }
  };

  const finish = async (keep: boolean, interrupted = false, sendNow = false) => {
    if (late) {
      if (!keep) late.cancelled = true;
      else if (interrupted) late.interrupted = true;
      else if (sendNow) late.sendNow = true;
      return;
    }
    late = { cancelled: false, interrupted, sendNow };
    const { isLocked } = state;
    try {
      const clip = keep ? await recorder.stop() : null;
      if (!keep) await recorder.cancel();
      if (clip) place(clip, late, isLocked, interrupted);
      // The phone keeps nothing of a very short one, either.
      else if (keep && !late.cancelled) hintShort(interrupted || state.elapsedMs >= minMs);
    } catch (error) {
      warnBg('voiceRecord', error);
    }
    late = null;
    over();
    machine.onFreed();
  };

  const place = (
    clip: RecordedClip,
    { cancelled, interrupted, sendNow }: NonNullable<typeof late>,
    locked: boolean,
    wasInterrupted: boolean,
  ) => {
    const { uri, durationMs } = clip;
    const cancelRaced = cancelled || !host.isWanted();
    const facts = { cancelRaced, durationMs, minMs, locked, interrupted, sendNow };
    const destination = clipDestination({ ...facts, mounted: send !== null });
    if (destination === 'preview') return openReview(clip);
    if (destination === 'post') return post(clip);
    if (destination === 'stage') return void stage(clip);
    recorder.discard(uri);
    if (!cancelRaced) hintShort(wasInterrupted);
  };

  /** With it, the button goes from under the finger. */
  const openReview = (clip: RecordedClip) => change({ review: clip, isHeld: false });

  const stage = (clip: RecordedClip) => {
    const isWanted = host.isWanted();
    if (isWanted) host.stage(clip);
    else recorder.discard(clip.uri);
    return isWanted;
  };
  const post = (clip: RecordedClip) => {
    if (stage(clip)) send?.();
  };

  const hintShort = (wasInterrupted: boolean) => {
    if (machine.hasQueuedPress()) return;
    if (isAccessible) return host.hint('Слишком короткая запись');
    host.hint(wasInterrupted ? 'Запись прервана' : 'Удерживайте для записи');
  };

  const machine = createVoiceHoldMachine({
    canStart: () => send !== null && !state.review,
    isRecordingActive: () => state.isRecording,
    isFinalizing: () => late !== null,
    isPressHeld: () => state.isHeld,
    start,
    finalize: (...how) => void finish(...how),
    onWindow: (isEngaged) => change({ isEngaged }),
  });

  const end = (how: TakeEnd) => {
    const { cancelled, interrupted, sendNow } = takeEndRelease(how);
    machine.release(cancelled, interrupted, sendNow);
  };

  const closeReview = () => {
    const { review } = state;
    if (review) change({ review: null });
    return review;
  };

  return {
    subscribe,
    get: () => state,

    /** A finger holds the button. */
    press() {
      isPressAccessible = false;
      change({ isHeld: true });
      machine.press();
    },

    release(outcome: HoldOutcome) {
      change({ isHeld: false });
      // The lock may be that of the last take, while this press still waits.
      if (outcome === 'locked' && state.isLocked && !machine.hasQueuedPress()) return;
      const isInterrupted = outcome === 'interrupted' || outcome === 'locked';
      machine.release(outcome === 'cancel', isInterrupted);
    },

    lock() {
      if (state.isRecording && !late) change({ isLocked: true });
    },

    /** From a screen reader, which can't hold anything. */
    activate() {
      if (state.isRecording || machine.isEngaged()) return machine.release(false);
      isPressAccessible = true;
      machine.press();
    },

    end,

    async sendReview(window: TrimWindow | null) {
      const clip = closeReview();
      if (!clip) return;
      let sent = clip;
      try {
        if (window) sent = await host.trim(clip, window);
      } catch (error) {
        warnBg('voicePreview.trim', error);
        const isFree = send && !state.isRecording && !state.review;
        return isFree ? openReview(clip) : void stage(clip);
      }
      if (sent.uri !== clip.uri) recorder.discard(clip.uri);
      post(sent);
    },

    discardReview() {
      const clip = closeReview();
      if (clip) recorder.discard(clip.uri);
    },

    /** A composer shows them from now on, and sends what is ready. The result is for when it goes. */
    show(sendStaged: () => void) {
      send = sendStaged;
      return () => {
        send = null;
        change({ isHeld: false });
        end('interrupted');
        const clip = closeReview();
        if (clip) stage(clip);
      };
    },
  };
};

export type Takes = ReturnType<typeof createTakes>;
