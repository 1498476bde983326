/** Where the sound of a call comes out. The phone names its outputs "speaker", "earpiece", "headset" and "bluetooth". */
import { AndroidAudioTypePresets, AudioSession } from '@livekit/react-native';
import { setAudioSessionPortOverride } from 'expo-callkit-telecom';

export type AudioOutput = 'speaker' | 'earpiece' | 'headset' | 'bluetooth';

const LOOK_EVERY_MS = 100;
const PATIENCE_MS = 2000;

/** At the last look. */
let known = 0;

/** The phone finds them one by one when the sound of a call starts, and until then it names none. */
export const listAudioOutputs = async () => {
  for (let waited = 0; waited < PATIENCE_MS; waited += LOOK_EVERY_MS) {
    const outputs = await AudioSession.getAudioOutputs();
    const areAll = outputs.length > 0 && outputs.length === known;
    known = outputs.length;
    if (areAll) return outputs;
    await new Promise((resolve) => setTimeout(resolve, LOOK_EVERY_MS));
  }
  return [];
};

export const selectAudioOutput = async (name: string) => {
  // A call that rang on the phone's own screen has a second master of its sound; the last word is ours.
  setAudioSessionPortOverride(name === 'speaker');
  await AudioSession.selectAudioOutput(name);
};

export const preferAudioOutputs = (preferredOutputList: AudioOutput[]) =>
  AudioSession.configureAudio({
    android: { preferredOutputList, audioTypeOptions: AndroidAudioTypePresets.communication },
  });

export const startAudioSession = () => AudioSession.startAudioSession();
export const stopAudioSession = () => AudioSession.stopAudioSession();
