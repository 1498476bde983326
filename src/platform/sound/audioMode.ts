import { setAudioModeAsync, setIsAudioActiveAsync, type AudioMode } from 'expo-audio';

/** For all sound of the app. What is left out goes back to the system's own choice. */
export const applyAudioMode = (mode: Partial<AudioMode>) => setAudioModeAsync(mode);

/** While it is off, nothing of the app sounds. */
export const setAudioActive = (isActive: boolean) => setIsAudioActiveAsync(isActive);
