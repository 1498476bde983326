// @vitest-environment jsdom
import type { LocalAsset } from './assets';
import { drawPhoto } from '../../../server/pictures';
import { startServer, type LocalServer } from '../../../server/start';
import { MP4 } from '../../../test/browserParts';
import { startClient } from '../../../test/client';

const [ANNA, ILYA] = [1, 2];
const KEY = `user:${ILYA}` as const;
const FAILED = 'Не удалось загрузить';
/**
 * A real picture of 40 by 30, the size that the arrived message is expected to report.
 */
const PNG = new Uint8Array(drawPhoto('tent', 40, 30));

const load = async () => ({
  ...(await import('./thunks')),
  ...(await import('./removeUpload')),
  ...(await import('@/messages/outbox/sendMessage')),
  ...(await import('@/platform/files/blobFiles')),
  ...(await import('@/platform/files/localFiles')),
  ...(await import('@/session/connect')),
  ...(await import('@/session/logout')),
});

let server: LocalServer;
let anna: Awaited<ReturnType<typeof startClient<Awaited<ReturnType<typeof load>>>>>;
/** The addresses to which files went. */
const sent = vi.spyOn(XMLHttpRequest.prototype, 'open');

beforeEach(async () => {
  server = await startServer({ quiet: true });
  anna = await startClient(server, load);
  await anna.openAs(ANNA);
  // Opening the session is over, so the counts in a test start from zero.
  sent.mockClear();
});
afterEach(async () => {
  anna.close();
  await server.close();
  // Checked after each test: one that passes its own expectations still fails if the server
  // complained.
  expect(server.complaints).toEqual([]);
});

/**
 * Unless given bytes, the file holds just the name of its kind as text. The extension comes from
 * the MIME type: 'image/png' gives `a.png`.
 */
const file = (kind: LocalAsset['kind'], mime: string, bytes: BlobPart = kind): LocalAsset => {
  const blob = new Blob([bytes]);
  const uri = anna.api.keepBlob(blob);
  return { uri, kind, mime, name: `a.${mime.split('/')[1]}`, size: blob.size };
};
const photo = () => file('image', 'image/png', PNG);
/**
 * Calls `photo` for each, so every asset has a file of its own that can be discarded separately.
 */
const photos = (count: number) => Array.from({ length: count }, photo);

const items = (key: string = KEY) => anna.state().uploads.byChat[key] ?? [];
const statuses = (key?: string) => items(key).map(({ status }) => status);
/**
 * Waits for exactly these statuses, in the order of picking.
 */
const settled = (...expected: string[]) => vi.waitFor(() => expect(statuses()).toEqual(expected));

test('a message waits for its files of every kind, and arrives with them', async () => {
  const { addMedia, addRecording, sendMessage } = anna.api;
  const ilya = await startClient(server);
  await ilya.openAs(ILYA);
  // Keeps the files on their way long enough for the message to be sent before they are done.
  server.faults.delayUploads(50);
  const heic = file('image', 'image/heic');
  anna.dispatch(addMedia(KEY, [photo(), heic, file('video', 'video/mp4', MP4)]));
  const voice = { ...file('audio', 'audio/mp4'), durationMs: 900.5, waveform: [1, 31] };
  anna.dispatch(addRecording(KEY, voice));
  const note = { ...file('videoNote', 'video/mp4'), durationMs: 800, dimension: 400 };
  anna.dispatch(addRecording(KEY, note));
  anna.dispatch(sendMessage(ILYA, 'user', 'Всё сразу'));

  const arrived = await vi.waitFor(() => {
    const chat = ilya.state().messages.byChat.get(`user:${ANNA}`);
    const message = [...(chat?.entities.values() ?? [])].find(({ text }) => text === 'Всё сразу');
    // Throws while the message or an attachment is absent, which makes `waitFor` try again.
    expect(message?.attachments).toHaveLength(5);
    return message!;
  });
  expect(arrived.attachments).toMatchObject([
    { type: 'image', width: 40, height: 30 },
    { type: 'image', width: 4, height: 3, url: expect.stringMatching(/\.jpg$/) },
    { type: 'video', imageUrl: expect.any(String) },
    { type: 'audio', durationMs: 900.5, waveform: [1, 31] },
    { type: 'videoNote', durationMs: 800, dimension: 400, posterUrl: expect.any(String) },
  ]);
  // The message takes its uploads out of the store once it has been sent.
  await vi.waitFor(() => expect(items()).toEqual([]));
  ilya.close();
});

test('one that fails says so and leaves the others alone; a retry repeats only what is missing', async () => {
  // The blob is small; the claimed 12 MB against a limit of 10 is what fails it.
  const tooLarge = { ...photo(), size: 12 * 1024 * 1024 };
  const gone = photo();
  // The file disappears before its upload can read it.
  anna.api.discardFile(gone.uri);
  const broken = file('image', 'image/png', 'no picture');
  anna.dispatch(anna.api.addMedia(KEY, [tooLarge, gone, broken, file('image', 'image/jpeg', '')]));
  // Added after four that fail, to show that they don't hold up the next one.
  anna.dispatch(anna.api.addMedia(KEY, [photo()]));
  await settled('failed', 'failed', 'failed', 'failed', 'done');
  expect(items().map(({ error }) => error)).toEqual([
    'Файл слишком большой (максимум 10 МБ)',
    ...Array(3).fill(FAILED),
    undefined,
  ]);
  for (const { clientKey } of items()) anna.dispatch(anna.api.removeUpload(KEY, clientKey));

  // The video itself goes after its poster.
  const stop = anna.store.subscribe(() => {
    // The poster's id in the store means that the poster is up, so the next upload to break is the
    // video.
    if (!items()[0]?.posterPublicId) return;
    // Unsubscribes first, so that one upload breaks and the retry goes through.
    stop();
    server.faults.breakNextUpload();
  });
  anna.dispatch(anna.api.addMedia(KEY, [file('video', 'video/mp4', MP4)]));
  await settled('failed');
  sent.mockClear();
  const [{ clientKey }] = items();
  // The second press must not start a second upload.
  for (let press = 0; press < 2; press++) anna.dispatch(anna.api.retryUpload(KEY, clientKey));
  await settled('done');
  // One request in total: the video again, without its poster.
  expect(sent).toHaveBeenCalledTimes(1);
});

test('what was removed before its turn is never sent', async () => {
  // Holds the uploads for a minute, so the first ones keep their places while the test removes
  // items.
  server.faults.delayUploads(60_000);
  const keys = anna.dispatch(anna.api.addMedia(KEY, photos(6)));
  // Four of the six go out and the other two wait for a place.
  await vi.waitFor(() => expect(sent).toHaveBeenCalledTimes(4));
  // Picked before the removal, which shifts the positions in the list.
  const [uploading, waiting] = [items()[0], items()[5]];
  for (const key of [keys[0], keys[5]]) anna.dispatch(anna.api.removeUpload(KEY, key));
  // A waiting file is discarded at once, but one being sent stays until its upload has ended, as
  // the check further down shows.
  expect(await anna.api.fileInfo(waiting.localUri)).toEqual({ exists: false });
  expect(await anna.api.fileInfo(uploading.localUri)).toMatchObject({ exists: true });
  server.faults.delayUploads(0);
  await settled(...Array(4).fill('done'));
  expect(await anna.api.fileInfo(uploading.localUri)).toEqual({ exists: false });
  // The first four and the fifth photo; the sixth was removed while it waited.
  expect(sent).toHaveBeenCalledTimes(5);
});

test('after a logout nothing more goes out, in nobody’s name, and no file is left', async () => {
  server.faults.delayUploads(60_000);
  // Seven files, more than may go at a time, so some are still waiting when the logout comes.
  const assets = [...photos(3), file('video', 'video/mp4', MP4), ...photos(3)];
  anna.dispatch(anna.api.addMedia(KEY, assets));
  await vi.waitFor(() => expect(sent).toHaveBeenCalledTimes(3));
  await anna.dispatch(anna.api.logout());
  // Another user signs in on the same client, in whose name leftovers could otherwise go out.
  await anna.dispatch(anna.api.applyToken(server.tokenFor(ILYA)));
  server.faults.delayUploads(0);
  anna.dispatch(anna.api.addMedia(`user:${ANNA}`, photos(1)));
  await vi.waitFor(() => expect(statuses(`user:${ANNA}`)).toEqual(['done']));
  // Three from before the logout and the new user's one: the video and the last three photos were
  // not sent.
  expect(sent).toHaveBeenCalledTimes(4);
  const infos = await Promise.all(assets.map(({ uri }) => anna.api.fileInfo(uri)));
  // Covers files that were being sent as well as those still waiting.
  expect(infos).toEqual(assets.map(() => ({ exists: false })));
});

test('more than there is room for is left out', async () => {
  const assets = photos(5);
  // Room for 3 out of 5: the first three are staged and their keys returned.
  const keys = anna.dispatch(anna.api.addMedia('edit:7', assets, 3));
  expect(items('edit:7').map(({ clientKey }) => clientKey)).toEqual(keys);
  expect(keys).toHaveLength(3);
  // With 3 staged and a cap of 3, nothing is added and no key comes back.
  expect(anna.dispatch(anna.api.addMedia('edit:7', photos(1), 3))).toEqual([]);
  const infos = await Promise.all(assets.map(({ uri }) => anna.api.fileInfo(uri)));
  // The files of the two left out are discarded, not just ignored.
  expect(infos.map(({ exists }) => exists)).toEqual([true, true, true, false, false]);
});

test('progress is told no more often than a screen can show it', async () => {
  let changes = 0;
  let last = 0;
  anna.store.subscribe(() => {
    const { progress = 0 } = items()[0] ?? {};
    // Counts changes of the value, since the store also notifies about other things.
    if (progress !== last) changes += 1;
    last = progress;
  });
  // What follows a box without a length belongs to it.
  const longVideo = Buffer.concat([MP4, Buffer.alloc(2e7)]);
  const start = performance.now();
  anna.dispatch(anna.api.addMedia(KEY, [file('video', 'video/mp4', longVideo)]));
  await settled('done');
  expect(changes).toBeGreaterThan(1);
  // About one change per 100 ms, with a few to spare for the start and the end: an upload of 500
  // ms may make at most 7.
  expect(changes).toBeLessThan(3 + (performance.now() - start) / 100);
});
