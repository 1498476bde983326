import { createListeners } from '@/lib/listeners';
import { warnBg } from '@/lib/warnBg';

import { clipDestination, type TakeEnd, takeEndRelease } from './clipDestination';
import type { HoldOutcome } from './holdGesture';
import { createVoiceHoldMachine } from './holdMachine';
import type { TrimWindow } from './review/trimming';

/** What a held button records: "video" stands for a video note. */
export type CaptureMode = 'voice' | 'video';

/** A finished take. */
export interface RecordedClip {
  kind: 'audio' | 'videoNote';
  uri: string;
  durationMs: number;
  mime: string;
  name: string;
  size?: number;
  waveform?: number[];
  /** Side of a video note's square frame. */
  dimension?: number;
}

/** "requested": the user has just been asked for permission, and the finger is gone. */
export type StartOutcome = 'started' | 'requested' | 'denied';

/** Told until the take ends. */
export interface TakeWatch {
  onElapsed(ms: number): void;
  /** The microphone or the camera was taken away. */
  onLost(): void;
}

export interface Recorder {
  /** How long a take is at least, or nobody gets it, and at most. */
  minMs: number;
  maxMs: number;
  start(watch: TakeWatch): Promise<StartOutcome>;
  stop(): Promise<RecordedClip | null>;
}

interface TakesHost {
  recorders: Record<CaptureMode, Recorder>;
  discard(uri: string): void;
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
  /** Stays the same during a take. */
  mode: CaptureMode;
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
  mode: 'voice',
  isRecording: false,
  isLocked: false,
  isHeld: false,
  isEngaged: false,
  review: null,
  elapsedMs: 0,
};

const TOO_SHORT = 'Слишком короткая запись';
const HINTS = {
  voice: { hold: 'Удерживайте для записи', failed: 'Запись прервана' },
  video: { hold: 'Удерживайте для записи видео', failed: 'Не удалось записать видео' },
};

/**
 * The takes of one chat, from the press to the message. They don't depend on any view: one that is running,
 * being finished or trimmed when its composer goes ends up among the attachments of the chat.
 */
export const createTakes = (host: TakesHost) => {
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

  const recorder = () => host.recorders[state.mode];

  const startRecorder = async () => {
    try {
      return await recorder().start({
        onElapsed(elapsedMs) {
          change({ elapsedMs });
          if (elapsedMs >= recorder().maxMs) void finish(!host.isSlidAway());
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
      warnBg(`${state.mode}Record`, 'no device, or no permission');
      if (state.mode === 'video') host.hint(HINTS.video.failed);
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
    late = { cancelled: !keep, interrupted, sendNow };
    const { isLocked } = state;
    try {
      const clip = await recorder().stop();
      if (clip) place(clip, late, isLocked, interrupted);
      // The phone keeps nothing of a very short one, either.
      else if (!late.cancelled && state.elapsedMs < recorder().minMs) {
        hintShort(isLocked, interrupted);
      } else if (!late.cancelled) hintLost(HINTS[state.mode].failed);
    } catch (error) {
      warnBg(`${state.mode}Record`, error);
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
    const { minMs } = recorder();
    const cancelRaced = cancelled || !host.isWanted();
    const facts = { cancelRaced, durationMs, minMs, locked, interrupted, sendNow };
    const destination = clipDestination({ ...facts, mounted: send !== null });
    if (destination === 'preview') return openReview(clip);
    if (destination === 'post') return post(clip);
    if (destination === 'stage') return void stage(clip);
    host.discard(uri);
    if (!cancelRaced) hintShort(locked, wasInterrupted);
  };

  /** With it, the button goes from under the finger. */
  const openReview = (clip: RecordedClip) => change({ review: clip, isHeld: false });

  const stage = (clip: RecordedClip) => {
    const isWanted = host.isWanted();
    if (isWanted) host.stage(clip);
    else host.discard(clip.uri);
    return isWanted;
  };
  const post = (clip: RecordedClip) => {
    if (stage(clip)) send?.();
  };

  const hintShort = (wasLocked: boolean, wasInterrupted: boolean) => {
    if (isAccessible) return hintLost(TOO_SHORT);
    if (wasInterrupted) return hintLost('Запись прервана');
    hintLost(wasLocked && state.mode === 'video' ? TOO_SHORT : HINTS[state.mode].hold);
  };
  /** Unless the next take is about to begin. */
  const hintLost = (text: string) => {
    if (!machine.hasQueuedPress()) host.hint(text);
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

    /** Whether it could be changed: not while something is recorded or reviewed. */
    setMode(mode: CaptureMode) {
      const { isRecording, isHeld, isEngaged, review } = state;
      if (isRecording || isHeld || isEngaged || review) return false;
      change({ mode });
      return true;
    },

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
        warnBg('takes.trim', error);
        const isFree = send && !state.isRecording && !state.review;
        return isFree ? openReview(clip) : void stage(clip);
      }
      if (sent.uri !== clip.uri) host.discard(clip.uri);
      post(sent);
    },

    discardReview() {
      const clip = closeReview();
      if (clip) host.discard(clip.uri);
    },

    /** For a later message. */
    stageReview() {
      const clip = closeReview();
      if (clip) stage(clip);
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
