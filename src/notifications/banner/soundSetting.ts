import { cacheStorage } from '@/lib/storage';

/** "1" or "0"; without it the sound is on. */
const SOUND_KEY = 'notifySound';

export const loadSoundEnabled = async () => {
  const stored = await cacheStorage.get(SOUND_KEY);
  return stored === null || stored === '1';
};

export const saveSoundEnabled = (enabled: boolean) =>
  cacheStorage.set(SOUND_KEY, enabled ? '1' : '0');
