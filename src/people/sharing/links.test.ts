// @vitest-environment jsdom
import { config } from '@/lib/config';

import { getShareLink, shareGroupInvite } from './links';
import { signedIn } from '../../../test/signedIn';

/**
 * One signed-in app serves all tests here, so it is closed only after the last.
 */
let app: Awaited<ReturnType<typeof signedIn>>;
beforeAll(async () => {
  app = await signedIn(1);
  // The link builders read the config when called, so a base set after the import still reaches
  // them.
  Object.assign(config, { shortLinkBaseUrl: 'https://z.example' });
});
afterAll(() => app.close());
afterEach(() => vi.unstubAllGlobals());

// A handle wins over the url, an empty one falls back to it, and with both empty there is no link.
// The text "true" isn't the boolean, so the last reply gives null.
test.each([
  [{ status: true, handle: 'anya', url: 'https://z.example/s/1' }, 'https://z.example/u/anya'],
  [{ status: true, handle: '', url: 'https://z.example/s/1' }, 'https://z.example/s/1'],
  [{ status: true, handle: '', url: '' }, null],
  [{ status: 'true', handle: 'anya' }, null],
])('the reply %j is the link %s', async (reply, link) => {
  app.server.faults.answerNext('getShareLink', reply);
  expect(await app.dispatch(getShareLink('user', 3))).toBe(link);
});

test.each([
  ['closes without a choice', () => Promise.reject(new DOMException('', 'AbortError')), 'shared'],
  ['is refused', () => Promise.reject(new DOMException('', 'NotAllowedError')), 'error'],
  ['isn’t there', undefined, 'error'],
])('a share sheet that %s', async (_, share, outcome) => {
  // Stays undefined in the last row, which leaves navigator without a share function.
  const sheet = share && vi.fn(share);
  vi.stubGlobal('navigator', { share: sheet });
  expect(await shareGroupInvite('abc', 'Дача')).toBe(outcome);
  if (sheet) expect(sheet).toHaveBeenCalledWith({ text: 'Дача\nhttps://z.example/s/abc' });
});
