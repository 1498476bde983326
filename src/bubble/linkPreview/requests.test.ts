/*
 * Runs fetchUnfurl against a fresh store in each test and looks at the entries it leaves. The
 * first test talks to a local server started for the whole file; the next ones replace fetch with
 * a prepared answer or a rejection. Config is shared between tests, so the server's address is set
 * again before each, and spies are restored afterwards.
 */
import { config } from '@/lib/config';
import { createStore } from '@/store/store';

import { fetchUnfurl } from './requests';
import { startServer, type LocalServer } from '../../../server/start';

let server: LocalServer;
beforeAll(async () => {
  server = await startServer({ quiet: true });
});
beforeEach(() => Object.assign(config, { apiBaseUrl: server.url }));
afterEach(() => vi.restoreAllMocks());
afterAll(() => server.close());

test('each address is asked for once, with or without its scheme', async () => {
  const fetched = vi.spyOn(globalThis, 'fetch');
  const { dispatch, getState } = createStore();
  const url = 'https://example.org/karty/tihoe?tochka=мостки&b=1';
  await Promise.all([dispatch(fetchUnfurl(url)), dispatch(fetchUnfurl(url.slice(8)))]);
  // By now the entry is done, which stops another request just as loading did.
  await dispatch(fetchUnfurl(url));
  expect(fetched).toHaveBeenCalledTimes(1);
  expect(getState().unfurl.byUrl[url]).toMatchObject({
    status: 'done',
    preview: { siteName: 'Тропы и озёра', image: expect.stringContaining('/media/') },
  });
});

const answer = (body: unknown, status = 200) => new Response(JSON.stringify(body), { status });

// The first two bodies carry a usable preview, so only the status or the ok flag can make them
// errors. The last two throw, and reach the same entry through the catch.
test.each<[string, () => Promise<Response>]>([
  ['an HTTP failure', async () => answer({ ok: true, preview: { title: 'a' } }, 500)],
  ['nothing found', async () => answer({ ok: false, preview: { title: 'a' } })],
  ['no preview', async () => answer({ ok: true })],
  ['no JSON', async () => new Response('<html>')],
  ['no connection', () => Promise.reject(new TypeError('Failed to fetch'))],
])('%s is an error that stays', async (_, reply) => {
  const fetched = vi.spyOn(globalThis, 'fetch').mockImplementation(reply);
  const { dispatch, getState } = createStore();
  await dispatch(fetchUnfurl('a.ru'));
  await dispatch(fetchUnfurl('a.ru'));
  expect(getState().unfurl.byUrl).toEqual({ 'https://a.ru': { status: 'error' } });
  expect(fetched).toHaveBeenCalledTimes(1);
});

test('facts of the wrong kind are left out', async () => {
  // Only the title is text; the object and the number are dropped without spoiling the rest.
  const preview = { title: 'a', image: { url: 'b' }, description: 7 };
  vi.spyOn(globalThis, 'fetch').mockResolvedValue(answer({ ok: true, preview }));
  const { dispatch, getState } = createStore();
  await dispatch(fetchUnfurl('a.ru'));
  expect(getState().unfurl.byUrl['https://a.ru']).toEqual({
    status: 'done',
    preview: { title: 'a' },
  });
});

test('without a service nobody is asked', async () => {
  Object.assign(config, { apiBaseUrl: '' });
  const { dispatch, getState } = createStore();
  await dispatch(fetchUnfurl('a.ru'));
  expect(getState().unfurl.byUrl).toEqual({});
});
