/** A browser plays calls where the system plays everything else, and offers no choice. */
export type AudioOutput = 'speaker' | 'earpiece' | 'headset' | 'bluetooth';

export const listAudioOutputs = async (): Promise<string[]> => [];
export const selectAudioOutput = async (name: string) => {};
export const preferAudioOutputs = async (outputs: AudioOutput[]) => {};
export const startAudioSession = async () => {};
export const stopAudioSession = async () => {};
