/** Where the sound of a call comes out. The phone names its outputs "speaker", "earpiece", "headset" and "bluetooth". */
import { AndroidAudioTypePresets, AudioSession } from '@livekit/react-native';
import { setAudioSessionPortOverride } from 'expo-callkit-telecom';

export type AudioOutput = 'speaker' | 'earpiece' | 'headset' | 'bluetooth';

export const listAudioOutputs = () => AudioSession.getAudioOutputs();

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
