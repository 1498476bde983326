// @vitest-environment jsdom
import { secureStorage } from '@/lib/storage';
import { secureStore } from '@/platform/storage/secureStore';

import { decodeJwt, isExpired, leaveToken, loadSession, saveToken, tokenLeft } from './token';

/**
 * The `exp` claim counts whole seconds, while `Date.now()` counts milliseconds.
 */
const inSeconds = (seconds: number) => Math.floor(Date.now() / 1000) + seconds;

const tokenWith = (claims: unknown) =>
  `head.${Buffer.from(JSON.stringify(claims)).toString('base64url')}.signature`;

afterEach(() => {
  // The module keeps its leaving flag and the owner between tests. After a test that ends in a
  // logout, `saveToken` would otherwise return without storing a thing.
  tokenLeft();
  vi.restoreAllMocks();
  localStorage.clear();
});

test('claims are read from a token of any alphabet', () => {
  const claims = { user: 7, role: 'Администратор ÿ?>~', exp: 5 };
  // Makes sure that the sample holds a character that base64url has and plain base64 lacks, or the
  // replacements in `decodeJwt` would go untested.
  expect(tokenWith(claims)).toMatch(/[-_]/);
  expect(decodeJwt(tokenWith(claims))).toEqual(claims);
});

test.each([
  '',
  'nonsense',
  'a.b.c',
  'a.%%%.c',
  tokenWith(null),
  tokenWith([7]),
  tokenWith({ user: '7' }),
])('%j is no token', (text) => {
  expect(decodeJwt(text)).toBeNull();
  expect(isExpired(text)).toBe(true);
});

// The default margin is 30 seconds: an end 90 seconds away passes, one 20 seconds away already
// counts as expired, and so does a token without `exp`.
test.each([
  ['a usable token', { user: 7, exp: inSeconds(90) }, 'session'],
  ['one about to expire', { user: 7, exp: inSeconds(20) }, 'none'],
  ['one without an end', { user: 7 }, 'none'],
])('%s is stored and read as "%s"', async (_, claims, status) => {
  await saveToken(tokenWith(claims));
  expect(await loadSession()).toMatchObject({ status });
});

test('unreadable storage says nothing about the session', async () => {
  vi.spyOn(secureStorage, 'get').mockRejectedValue(new Error('locked'));
  expect(await loadSession()).toEqual({ status: 'unavailable', hasToken: false });
});

test('a slow old write overtakes neither a newer token nor a logout', async () => {
  const set = secureStore.set;
  let delay = 30;
  vi.spyOn(secureStore, 'set').mockImplementation(async (key, value) => {
    // The first call waits 20 ms, the second 10 ms and the third 0, so without a queue the older
    // write would finish last.
    await new Promise((resolve) => setTimeout(resolve, (delay -= 10)));
    await set(key, value);
  });
  const newer = tokenWith({ user: 8, exp: inSeconds(90) });
  // Not awaited, so that the next save is asked for while this one is still pending.
  void saveToken(tokenWith({ user: 7, exp: inSeconds(90) }));
  await saveToken(newer);
  expect(await loadSession()).toMatchObject({ jwt: newer, userId: 8 });

  void saveToken(newer);
  await leaveToken();
  // Renewed while its user is leaving.
  await saveToken(tokenWith({ user: 8, exp: inSeconds(99) }));
  expect(await loadSession()).toEqual({ status: 'none', hasExpired: false });
});

test('a token that cannot be deleted is made unreadable', async () => {
  await saveToken(tokenWith({ user: 7, exp: inSeconds(90) }));
  // With both removals failing, `clearToken` has to fall back on overwriting the entry.
  vi.spyOn(secureStore, 'remove').mockRejectedValue(new Error('stuck'));
  vi.spyOn(secureStorage, 'remove').mockRejectedValue(new Error('stuck'));
  await leaveToken();
  expect(await loadSession()).toEqual({ status: 'none', hasExpired: false });
  expect(Object.values({ ...localStorage }).join()).not.toContain('signature');
});

test('a token that could not be deleted is deleted by the next start, and may be given out again', async () => {
  const token = tokenWith({ user: 7, exp: inSeconds(90) });
  await saveToken(token);
  const broken = [
    vi.spyOn(secureStore, 'remove').mockRejectedValue(new Error('stuck')),
    vi.spyOn(secureStore, 'set').mockRejectedValue(new Error('stuck')),
  ];
  // Resolves although the token can be neither removed nor overwritten, because the mark in the
  // other storage is enough.
  await leaveToken();
  for (const step of broken) step.mockRestore();
  // The token is still there, so the 'none' that follows can only come from its mark.
  expect(Object.values({ ...localStorage })).toContain(token);
  expect(await loadSession()).toEqual({ status: 'none', hasExpired: false });
  // `loadSession` starts this deletion without waiting for it, hence the polling.
  await vi.waitFor(() => expect(Object.values({ ...localStorage })).not.toContain(token));

  // Ends the logout, so saving works again. The save then drops the marks, without which this same
  // token would still be refused.
  tokenLeft();
  await saveToken(token);
  expect(await loadSession()).toMatchObject({ status: 'session' });
});
