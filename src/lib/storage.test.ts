// @vitest-environment jsdom
import { keyValueStore } from '@/platform/storage/keyValueStore';
import { secureStore } from '@/platform/storage/secureStore';

import { cacheStorage, secureStorage } from './storage';

beforeEach(() => localStorage.clear());
// The spies sit on store objects that all tests share, so a failure mocked in one would otherwise
// reach the next.
afterEach(() => vi.restoreAllMocks());

test('a secret is made anew once, and only updated from then on', async () => {
  const remove = vi.spyOn(secureStore, 'remove');
  // Only '1' counts as rewritten, so with 'yes' the first `set` still removes and writes again; it
  // then stores '1', and the second stops after its write.
  await keyValueStore.set('secure_accessible_migrated:auth_jwt', 'yes');
  await secureStorage.set('auth_jwt', 'first');
  await secureStorage.set('auth_jwt', 'second');
  expect(remove).toHaveBeenCalledTimes(1);
  expect(await secureStorage.get('auth_jwt')).toBe('second');
});

test('a secret is stored even when the key-value store fails', async () => {
  // A flag that can't be read counts as missing; the failing write of it then ends `set` before
  // the removal.
  vi.spyOn(keyValueStore, 'get').mockRejectedValue(new Error('unreadable'));
  vi.spyOn(keyValueStore, 'set').mockRejectedValue(new Error('full'));
  await secureStorage.set('auth_jwt', 'token');
  expect(await secureStorage.get('auth_jwt')).toBe('token');
});

test('a full storage keeps the secret that it holds', async () => {
  const full = async () => {
    throw new Error('full');
  };
  // Written past `secureStorage`, so no flag exists yet.
  await secureStore.set('auth_jwt', 'first');
  vi.spyOn(keyValueStore, 'set').mockImplementation(full);
  const set = vi.spyOn(secureStore, 'set').mockImplementation(full);
  await expect(secureStorage.set('auth_jwt', 'second')).rejects.toThrow('full');
  expect(await secureStorage.get('auth_jwt')).toBe('first');

  // There is room for as much as before, but not for a new item.
  set.mockRestore();
  // The key-value store still fails here: without its flag, `set` must return before it removes
  // anything.
  const remove = vi.spyOn(secureStore, 'remove');
  await secureStorage.set('auth_jwt', 'third');
  expect([await secureStorage.get('auth_jwt'), remove.mock.calls]).toEqual(['third', []]);
});

test('keys are listed by their beginning', async () => {
  // This also leaves a flag in the key-value store, which the listing must pass over.
  await secureStorage.set('auth_jwt', 'token');
  for (const key of ['chatcache:1:5:index', 'chatcache:1:7:index', 'my.chatcache:']) {
    await cacheStorage.set(key, '');
  }
  expect((await cacheStorage.keys('chatcache:')).sort()).toEqual([
    'chatcache:1:5:index',
    'chatcache:1:7:index',
  ]);
});
