import { keyValueStore } from '@/platform/keyValueStore';

/** A new start of the app, over the same storage. */
const start = async () => {
  vi.resetModules();
  return import('./device');
};

beforeEach(() => localStorage.clear());

test('an installation keeps one identifier, also when two ask for it first', async () => {
  const { getDeviceUuid } = await start();
  const [first, second] = await Promise.all([getDeviceUuid(), getDeviceUuid()]);
  expect(first).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);
  expect(second).toBe(first);
  expect(await keyValueStore.get('device_uuid')).toBe(first);
  expect(await (await start()).getDeviceUuid()).toBe(first);
});

test('after a failure the next call tries again', async () => {
  const { getDeviceUuid } = await start();
  const setItem = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  await expect(getDeviceUuid()).rejects.toThrow('full');
  setItem.mockRestore();
  expect(await getDeviceUuid()).toBe(await keyValueStore.get('device_uuid'));
});
