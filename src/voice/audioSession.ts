import { pause } from '@/lib/pause';
import { warnBg } from '@/lib/warnBg';
import { applyAudioMode, setAudioActive } from '@/platform/sound/audioMode';

const MODES = {
  playback: {
    allowsRecording: false,
    playsInSilentMode: true,
    shouldRouteThroughEarpiece: false,
    shouldPlayInBackground: true,
    interruptionMode: 'doNotMix',
  },
  record: { allowsRecording: true, playsInSilentMode: true },
  /** Leaves the music of other apps alone, and is silent when the phone is. */
  notice: { playsInSilentMode: false, interruptionMode: 'mixWithOthers' },
} as const;

const QUIET_MS = 400;
const SLICE_MS = 50;
const ACTIVATE_AGAIN_MS = 300;

let chain = Promise.resolve();
/** Grows with every request: a recovery gives way to whatever was asked for after it. */
let generation = 0;
/** Asked for last, applied or not. */
let wanted: 'playback' | 'record' = 'playback';
let isInCall = false;
/** In force; unknown while it changes. */
let applied: keyof typeof MODES | null = null;
let stepsLeft = 0;

/** Whether it worked. */
const attempt = async (tag: string, step: () => Promise<unknown>) => {
  try {
    await step();
    return true;
  } catch (error) {
    warnBg(tag, error);
    return false;
  }
};

/**
 * The phone gets all changes one after another, in the order in which they were asked for. During a call
 * they are left out, since calls set up the sound by themselves.
 */
const queue = (step: () => Promise<unknown>) => {
  stepsLeft += 1;
  chain = chain.then(async () => {
    if (!isInCall) await attempt('audioSession', step);
    stepsLeft -= 1;
  });
  return chain;
};

const apply = async (mode: keyof typeof MODES) => {
  applied = null;
  await applyAudioMode(MODES[mode]);
  applied = mode;
};

const want = (mode: typeof wanted) => {
  generation++;
  wanted = mode;
  return queue(() => apply(mode));
};

// None of these ever fails. Whoever needs the mode to be in force waits; others only ask.

/** For voice messages and videos. */
export const setPlaybackAudioMode = () => want('playback');

/** Whether a clip may start without a wait. */
export const isSetForPlayback = () => applied === 'playback' && stepsLeft === 0 && !isInCall;

export const setRecordAudioMode = () => want('record');

/**
 * Begins a short sound of the app's own, while nothing else of it plays. The mode ends with that: a headset may
 * let a voice message go on at any time, without asking for one.
 */
export const startNotice = (start: () => Promise<unknown>) =>
  queue(async () => {
    if (wanted === 'record') return;
    await apply('notice');
    await start();
    await apply(wanted);
  });

/** Brings the playback mode back after something may have disturbed it, once there is a quiet moment. */
export const recoverAudioSession = () => {
  const own = ++generation;
  return queue(async () => {
    for (let waited = 0; waited < QUIET_MS; waited += SLICE_MS) {
      await pause(SLICE_MS);
      if (own !== generation) return;
    }
    if (wanted === 'record') return;
    await attempt('audioSession.recover.deactivate', () => setAudioActive(false));
    await attempt('audioSession.recover.mode', () => apply('playback'));
    if (await attempt('audioSession.recover.activate', () => setAudioActive(true))) return;
    await pause(ACTIVATE_AGAIN_MS);
    await attempt('audioSession.recover.activate2', () => setAudioActive(true));
  });
};

/**
 * A call takes the sound over and gives it back; it may begin once this has settled. What was asked for
 * last follows after the call.
 */
export const setInCall = (isOn: boolean) => {
  generation++;
  isInCall = isOn;
  return isOn ? chain : queue(() => apply(wanted));
};

// Android has nothing to set here: it finds the loudspeaker and the right microphone by itself.
export const setSessionMode = async (_mode: 'voiceChat') => {};
export const resetSessionMode = async () => {};
export const routeAudioToSpeaker = async () => {};
