import { warnBg } from '@/lib/warnBg';
import {
  listAudioOutputs,
  preferAudioOutputs,
  selectAudioOutput,
  startAudioSession,
  stopAudioSession,
  type AudioOutput,
} from '@/platform/calls/audioRoutes';

export type AudioRoute = 'speaker' | 'earpiece';

/** What the phone chooses by itself, the best first. */
const PREFERRED_OUTPUTS: AudioOutput[] = ['bluetooth', 'headset', 'earpiece', 'speaker'];

const SPEAKER = /speaker/i;
const EARPIECE = /earpiece|receiver|handset|built.?in/i;
const WIRELESS = /bluetooth|airpod/i;
const EXTERNAL = /bluetooth|headset|headphone|wired|carplay|airpod/i;

export const getAudioOutputs = async (): Promise<string[]> => {
  try {
    return await listAudioOutputs();
  } catch {
    return [];
  }
};

export const hasExternalAudioRoute = (outputs: string[]) =>
  outputs.some((name) => EXTERNAL.test(name));

/** "earpiece" is everything but the loudspeaker: whoever wears a headset goes on with it. */
const outputFor = (target: AudioRoute, outputs: string[]) => {
  const find = (kind: RegExp) => outputs.find((name) => kind.test(name));
  if (target === 'speaker') return find(SPEAKER);
  return find(WIRELESS) ?? find(EXTERNAL) ?? find(EARPIECE);
};

let wishes = 0;

export const setAudioRoute = async (target: AudioRoute) => {
  const wish = ++wishes;
  try {
    const output = outputFor(target, await getAudioOutputs());
    // The phone may take its time to name them.
    if (wish !== wishes) return;
    if (output) await selectAudioOutput(output);
    else warnBg('setAudioRoute: no output for target', target);
  } catch (error) {
    warnBg('setAudioRoute failed', error);
  }
};

const startAudio = async () => {
  await preferAudioOutputs(PREFERRED_OUTPUTS).catch((error) => warnBg('call audio setup', error));
  await startAudioSession().catch((error) => warnBg('call audio start', error));
};
const stopAudio = () => stopAudioSession().catch((error) => warnBg('call audio stop', error));

let holders = 0;
let isStarted = false;
let lastStep = Promise.resolve();

/** The phone overlooks a start right after a stop: one view of a call that follows another goes on with its sound. */
const settle = () => {
  lastStep = lastStep.then(() => {
    const isWanted = holders > 0;
    if (isWanted === isStarted) return;
    isStarted = isWanted;
    return isWanted ? startAudio() : stopAudio();
  });
};

/** Makes the phone ready for the sound of a call, until the returned function is called. */
export const holdAudioSession = () => {
  holders += 1;
  settle();
  return () => {
    holders -= 1;
    settle();
  };
};
