import { withTimeout } from '@/lib/withTimeout';
import { keyValueStore } from '@/platform/storage/keyValueStore';
import { secureStore } from '@/platform/storage/secureStore';

/** A storage that hangs counts as one that fails: whatever comes after the step must go on. */
const LIMIT_MS = 5000;

const limited = <Result>(step: Promise<Result>) => withTimeout(step, LIMIT_MS);

const rewrittenFlag = (key: string) => `secure_accessible_migrated:${key}`;

const isRewritten = async (key: string) => {
  try {
    return (await cacheStorage.get(rewrittenFlag(key))) === '1';
  } catch {
    return false;
  }
};

/** For secrets. Everything else belongs in `cacheStorage`. */
export const secureStorage = {
  get: (key: string) => limited(secureStore.get(key)),
  async set(key: string, value: string) {
    const write = () => limited(secureStore.set(key, value));
    await write();
    if (await isRewritten(key)) return;
    try {
      await cacheStorage.set(rewrittenFlag(key), '1');
    } catch {
      // Storage without room for that may have none for a new item either.
      return;
    }
    // An update keeps the accessibility that an item was made with; only a new item gets today's.
    await limited(secureStore.remove(key)).catch(() => undefined);
    await write();
  },
  remove: (key: string) => limited(secureStore.remove(key)),
};

const writes = new Set<Promise<void>>();

const write = async (step: Promise<void>) => {
  const running = limited(step);
  writes.add(running);
  try {
    await running;
  } finally {
    writes.delete(running);
  }
};

export const cacheStorage = {
  get: (key: string) => limited(keyValueStore.get(key)),
  set: (key: string, value: string) => write(keyValueStore.set(key, value)),
  remove: (key: string) => write(keyValueStore.remove(key)),
  /** Those that are being written, too. */
  async keys(prefix = '') {
    await Promise.allSettled(writes);
    return (await limited(keyValueStore.keys())).filter((key) => key.startsWith(prefix));
  },
};
