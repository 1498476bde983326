// @vitest-environment jsdom
import { keyValueStore } from '@/platform/storage/keyValueStore';

/** A new start of the app, over the same storage. */
const start = async () => {
  // The identifier's promise lives in a module variable, so a new start needs a fresh copy of the
  // module.
  vi.resetModules();
  return import('./device');
};

beforeEach(() => localStorage.clear());

test('an installation keeps one identifier, also when two ask for it first', async () => {
  const { getDeviceUuid } = await start();
  // Both calls are made before the first read has settled, the moment at which two identifiers
  // could arise.
  const [first, second] = await Promise.all([getDeviceUuid(), getDeviceUuid()]);
  expect(first).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);
  expect(second).toBe(first);
  expect(await keyValueStore.get('device_uuid')).toBe(first);
  expect(await (await start()).getDeviceUuid()).toBe(first);
});

test('an identifier that cannot be read now is read again', async () => {
  const first = await (await start()).getDeviceUuid();
  // Only the first read fails; the next attempt, after a pause of 250 ms, reaches the real
  // storage.
  vi.spyOn(Storage.prototype, 'getItem').mockImplementationOnce(() => {
    throw new Error('busy');
  });
  expect(await (await start()).getDeviceUuid()).toBe(first);
});

test('one that cannot be stored serves until the next start', async () => {
  const { getDeviceUuid } = await start();
  // Reading still works and finds nothing, so an identifier is made and just its storing fails.
  vi.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(() => {
    throw new Error('full');
  });
  expect(await getDeviceUuid()).toBe(await getDeviceUuid());
  expect(await keyValueStore.get('device_uuid')).toBeNull();
});

test('where the storage stays shut there is one for this run, and the stored one comes back with the next', async () => {
  const stored = await (await start()).getDeviceUuid();
  vi.useFakeTimers();
  const shut = vi.spyOn(Storage.prototype, 'getItem').mockImplementation(() => {
    throw new Error('denied');
  });
  const { getDeviceUuid } = await start();
  const first = getDeviceUuid();
  // The pauses add up to 7750 ms (250 + 500 + 1000 + 2000 + 4000 + 0), so this outlasts all six
  // attempts.
  await vi.advanceTimersByTimeAsync(10_000);
  shut.mockRestore();
  vi.useRealTimers();
  expect(await first).not.toBe(stored);
  // The storage works again by now, yet the run keeps the identifier that it began with.
  expect(await getDeviceUuid()).toBe(await first);
  // Holds only because an identifier made after failed reads is not written over the stored one.
  expect(await (await start()).getDeviceUuid()).toBe(stored);
});
