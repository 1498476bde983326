import { cacheStorage } from '@/lib/storage';
import { warnBg } from '@/lib/warnBg';
import { randomUuid } from '@/platform/randomUuid';

import { pause } from './pause';

const DEVICE_UUID_KEY = 'device_uuid';
const LONGEST_PAUSE_MS = 10_000;

export const getPlatform = () => 'android' as const;

let deviceUuid: Promise<string> | null = null;

/**
 * Tells this installation from the user's other devices; stays the same across logouts. Without it there
 * is no connection, so a storage that can't be read now is read again until it can.
 */
export const getDeviceUuid = () => {
  // The promise is shared: two overlapping first calls must not make two identifiers.
  deviceUuid ??= readOrCreate();
  return deviceUuid;
};

const readOrCreate = async () => {
  const stored = await readStored();
  if (stored) return stored;
  const created = randomUuid();
  // When it can't be kept, it serves this run, and the next one makes another.
  await cacheStorage
    .set(DEVICE_UUID_KEY, created)
    .catch((error: unknown) => warnBg('deviceUuid.keep', error));
  return created;
};

const readStored = async () => {
  for (let pauseMs = 250; ; pauseMs = Math.min(2 * pauseMs, LONGEST_PAUSE_MS)) {
    try {
      return await cacheStorage.get(DEVICE_UUID_KEY);
    } catch (error) {
      warnBg('deviceUuid.read', error);
      await pause(pauseMs);
    }
  }
};
