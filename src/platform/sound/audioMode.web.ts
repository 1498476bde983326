import type { AudioMode } from 'expo-audio';

/** A browser decides all of this by itself. */
export const applyAudioMode = async (_mode: Partial<AudioMode>) => {};

export const setAudioActive = async (_isActive: boolean) => {};
