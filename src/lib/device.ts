import { cacheStorage } from '@/lib/storage';
import { randomUuid } from '@/platform/randomUuid';

const DEVICE_UUID_KEY = 'device_uuid';

export const getPlatform = () => 'android' as const;

let deviceUuid: Promise<string> | null = null;

/** Tells this installation from the user's other devices; stays the same across logouts. */
export const getDeviceUuid = () => {
  // The promise is shared: two overlapping first calls must not make two identifiers.
  deviceUuid ??= readOrCreate().catch((error) => {
    deviceUuid = null;
    throw error;
  });
  return deviceUuid;
};

const readOrCreate = async () => {
  const stored = await cacheStorage.get(DEVICE_UUID_KEY);
  if (stored) return stored;
  const created = randomUuid();
  await cacheStorage.set(DEVICE_UUID_KEY, created);
  return created;
};
