import { cacheStorage } from '@/lib/storage';
import { warnBg } from '@/lib/warnBg';
import { randomUuid } from '@/platform/randomUuid';

import { pause } from './pause';

const DEVICE_UUID_KEY = 'device_uuid';
/** After each attempt to read it in vain. */
const PAUSES_MS = [250, 500, 1000, 2000, 4000, 0];

export const getPlatform = () => 'android' as const;

let deviceUuid: Promise<string> | null = null;

/**
 * Tells this installation from the user's other devices; stays the same across logouts. Without it there is no
 * connection: where the storage stays shut, as in a browser that keeps nothing of the site, each run has its own.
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
  // There may be one that can be read the next time.
  if (stored === undefined) return created;
  // When it can't be kept, it serves this run, and the next one makes another.
  await cacheStorage
    .set(DEVICE_UUID_KEY, created)
    .catch((error: unknown) => warnBg('deviceUuid.keep', error));
  return created;
};

/** Null when there is none yet, nothing when that can't be known. */
const readStored = async () => {
  for (const pauseMs of PAUSES_MS) {
    try {
      return await cacheStorage.get(DEVICE_UUID_KEY);
    } catch (error) {
      warnBg('deviceUuid.read', error);
      await pause(pauseMs);
    }
  }
};
