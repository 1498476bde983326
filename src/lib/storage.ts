import { keyValueStore } from '@/platform/keyValueStore';
import { secureStore } from '@/platform/secureStore';

const rewrittenFlag = (key: string) => `secure_accessible_migrated:${key}`;

const isRewritten = async (key: string) => {
  try {
    return (await keyValueStore.get(rewrittenFlag(key))) === '1';
  } catch {
    return false;
  }
};

/** For secrets. Everything else belongs in `cacheStorage`. */
export const secureStorage = {
  get: secureStore.get,
  async set(key: string, value: string) {
    const rewritten = await isRewritten(key);
    // An update keeps the accessibility that an item was made with; only a new item gets today's.
    if (!rewritten) await secureStore.remove(key);
    await secureStore.set(key, value);
    if (!rewritten) await keyValueStore.set(rewrittenFlag(key), '1').catch(() => undefined);
  },
  remove: secureStore.remove,
};

export const cacheStorage = {
  get: keyValueStore.get,
  set: keyValueStore.set,
  remove: keyValueStore.remove,
  keys: async (prefix: string) =>
    (await keyValueStore.keys()).filter((key) => key.startsWith(prefix)),
};
