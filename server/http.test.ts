/*
 * Checks over real HTTP what the server answers outside its socket: media ranges, the built page,
 * the client log, link previews and the default sound. The cases share one server and one
 * temporary folder, made before the first and removed after the last. What a case leaves in the
 * server, such as complaints and logged events, is there for those after it.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { startServer, type LocalServer } from './start';

let server: LocalServer;
let folder: string;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'page-'));
  mkdirSync(join(folder, 'page'));
  // Lies beside the served folder, not in it, so that a path climbing one step up would find it.
  writeFileSync(join(folder, 'secret.txt'), 'secret');
  writeFileSync(join(folder, 'page', 'index.html'), '<title>Page</title>');
  // Twenty hex digits are the fewest that the page server takes for a content hash.
  writeFileSync(join(folder, 'page', 'entry-0123456789abcdef0123.js'), 'start()');
  server = await startServer({ quiet: true, pageDir: join(folder, 'page') });
});

afterAll(async () => {
  await server.close();
  rmSync(folder, { recursive: true });
});

// Both ends of a range count: `2-4` is three bytes, and `-2` means the last two. An end past the
// file is cut to its last byte, 9. A start at 10 is outside and gives 416, while the reversed
// `4-2` is ignored and the whole file comes with 200.
test.each([
  [undefined, 200, '0123456789', undefined],
  ['bytes=2-4', 206, '234', 'bytes 2-4/10'],
  ['bytes=7-', 206, '789', 'bytes 7-9/10'],
  ['bytes=-2', 206, '89', 'bytes 8-9/10'],
  ['bytes=8-100', 206, '89', 'bytes 8-9/10'],
  ['bytes=10-', 416, '', 'bytes */10'],
  ['bytes=4-2', 200, '0123456789', undefined],
])('media in the range %s', async (range, status, body, contentRange) => {
  const file = { type: 'video/mp4', bytes: Buffer.from('0123456789') };
  const url = server.url + server.media.add('clip.mp4', file);
  const headers = range ? { range } : undefined;
  const answer = await fetch(url, { headers });
  expect([answer.status, await answer.text()]).toEqual([status, body]);
  expect(answer.headers.get('content-range') ?? undefined).toBe(contentRange);
  // HEAD must announce the same length as GET for the same range, though it sends no body.
  expect((await fetch(url, { headers, method: 'HEAD' })).headers.get('content-length')).toBe(
    answer.headers.get('content-length'),
  );
});

/** `fetch` would tidy up the path before it sends it. */
const getRaw = (path: string) =>
  new Promise<string>((resolve, reject) => {
    const { hostname, port } = new URL(server.url);
    request({ hostname, port, path }, (answer) => {
      let text = '';
      answer.on('data', (chunk) => (text += chunk)).on('end', () => resolve(text));
    })
      .on('error', reject)
      .end();
  });

test('the page answers for every route, and nothing outside its folder is served', async () => {
  // No such file exists. A path without an extension counts as a route of the app and gets the
  // index.
  const route = await fetch(`${server.url}/chat/user/5`);
  expect(await route.text()).toBe('<title>Page</title>');
  expect(route.headers.get('cache-control')).toBe('no-cache');
  const script = await fetch(`${server.url}/entry-0123456789abcdef0123.js`);
  expect(script.headers.get('content-type')).toContain('javascript');
  expect(script.headers.get('content-encoding')).toBe('gzip');
  // `fetch` unpacks gzip by itself, so the text is compared as it was written.
  expect(await script.text()).toBe('start()');
  // With an extension, and without asking for HTML, a missing file is a real 404 and not the
  // index.
  expect((await fetch(`${server.url}/missing.js`)).status).toBe(404);
  // The same step upwards three times: plain, with encoded dots, and with an encoded slash. The
  // status is left open; only the content of the file must not appear.
  for (const path of ['/../secret.txt', '/%2e%2e/secret.txt', '/..%2fsecret.txt']) {
    expect(await getRaw(path)).not.toContain('secret');
  }
});

test('the client log takes whole events from signed-in people, also from another port', async () => {
  const url = `${server.url}/api/clientLog`;
  // Browsers ask this way before a POST that carries `Authorization` to another origin, and a
  // different port is one.
  const preflight = await fetch(url, {
    method: 'OPTIONS',
    headers: { 'Access-Control-Request-Headers': 'authorization,content-type' },
  });
  expect(preflight.headers.get('access-control-allow-headers')).toContain('authorization');

  const event = {
    level: 'error',
    area: 'socket',
    message: 'x',
    appVersion: '1',
    platform: 'android',
  };
  const post = async (body: object, token: string) => {
    const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` };
    return (await fetch(url, { method: 'POST', headers, body: JSON.stringify(body) })).status;
  };
  expect(await post(event, 'none')).toBe(401);
  expect(await post({ ...event, level: 'fatal' }, server.tokenFor(1))).toBe(400);
  // Exactly one complaint: the request with the bad token was turned away before its body was
  // checked.
  expect(server.complaints).toEqual([expect.stringContaining('level is a text')]);
  expect(await post(event, server.tokenFor(1))).toBe(204);
  expect(server.clientLog).toEqual([event]);
});

test('pages that the conversations link to have a preview, others have none', async () => {
  const unfurl = async (address: string) =>
    (await fetch(`${server.url}/unfurl?url=${encodeURIComponent(address)}`)).json();
  const { ok, preview } = await unfurl('https://example.org/karty/tihoe?tochka=mostki');
  expect([ok, preview.siteName]).toEqual([true, 'Тропы и озёра']);
  expect(preview.image).toMatch(/^\/media\/photo\/lake-sunset/);
  expect(await unfurl('https://example.org/')).toEqual({ ok: false });
});

test('a new message has a sound, where the app looks for it by default', async () => {
  const sound = await fetch(`${server.url}/sounds/notification.mp3`);
  const bytes = Buffer.from(await sound.arrayBuffer());
  expect(sound.headers.get('content-type')).toBe('audio/wav');
  // A WAV file starts with `RIFF` and then, low byte first, the count of bytes after these first
  // eight. The name says mp3, but the type and the bytes are those of a WAV.
  expect([bytes.toString('latin1', 0, 4), bytes.readUInt32LE(4)]).toEqual([
    'RIFF',
    bytes.length - 8,
  ]);
});
