/*
 * Runs the real transports against a local HTTP server and checks both what they return and what
 * they sent. The server notes each request in `received`, then picks its answer by a word found in
 * the request's body, with `answers` taking the place of the usual ones. Both lists and the token
 * are shared by the tests and reset before each of them, so a test sets `answers` first and sends
 * afterwards. The last two tables check pure helpers and need no server.
 */
import { createServer, type IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';

import * as clientLog from '@/lib/clientLog';
import { config } from '@/lib/config';
import { Messenger } from '@/lib/messenger';
import { keepBlob } from '@/platform/files/blobFiles';
import * as localFiles from '@/platform/files/localFiles';
import { endSession } from '@/store/sameSession';

import type { LocalAsset } from './assets';
import { MediaUserError } from './limits';
import {
  cacheCopyName,
  needsCacheCopy,
  uploadPhoto,
  uploadPosterFrame,
  uploadStoreOnlyMedia,
  uploadVideo,
} from './transports';

/**
 * A string body is sent as it stands, which allows malformed answers; anything else is sent as
 * JSON.
 */
type Answer = [status: number, body: unknown];

interface Received {
  method?: string;
  path?: string;
  headers: IncomingMessage['headers'];
  body: string;
}

/**
 * Kept in order of arrival, so an index stands for a step: in a video upload, 0 asks for the
 * address, 1 sends the bytes and 2 announces them.
 */
const received: Received[] = [];
/** What comes in place of the usual answers, by a word of the request. */
let answers: Record<string, Answer> = {};

/**
 * The first key found in the body wins, so order matters: a photo's form contains both
 * `uploadPhoto` and `bytes`, and must get the 201. The closing brace in `getUrlToUpload }` keeps
 * that key from matching the audio query. The announcements answer with JSON inside a string,
 * because the transport parses it a second time.
 */
const usual = (url: string): Record<string, Answer> => ({
  uploadPhoto: [201, { data: { uploadPhoto: { id: 1, photo_original: '/media/p.jpg' } } }],
  'query { getUrlToUpload }': [200, { data: { getUrlToUpload: `${url}/signed` } }],
  'query { getUrlToUploadAudio }': [200, { data: { getUrlToUploadAudio: `${url}/signed` } }],
  videoUploaded: [200, { data: { videoUploaded: '{"videoId":7}' } }],
  audioUploaded: [200, { data: { audioUploaded: '{"public_id":"a-1"}' } }],
  bytes: [200, ''],
});

const server = createServer(async (request, response) => {
  const body = await text(request);
  const { method, url: path, headers } = request;
  // Noted before the answer is chosen, so refused requests count as well.
  received.push({ method, path, headers, body });
  // An overridden key keeps its place from `usual`, so the order of matching stays the same.
  const all = { ...usual(config.dorarPhotoUrl), ...answers };
  const [status, answer] = all[Object.keys(all).find((word) => body.includes(word))!];
  response.writeHead(status).end(typeof answer === 'string' ? answer : JSON.stringify(answer));
});

const diag = vi.spyOn(clientLog, 'captureUploadDiag').mockReturnValue();
/**
 * The blob holds five bytes, in agreement with `size`. The quotes in the name put the escaping in
 * the announcement to the test.
 */
const asset = (fields: Partial<LocalAsset> = {}): LocalAsset => ({
  uri: keepBlob(new Blob(['bytes'])),
  kind: 'video',
  name: 'a "b".mp4',
  mime: 'video/mp4',
  size: 5,
  ...fields,
});
const photo = (fields?: Partial<LocalAsset>) =>
  asset({ kind: 'image', name: 'a.png', mime: 'image/png', ...fields });

// Port 0 lets the system choose a free one. Photo and video addresses lead to the same server,
// which is why the answers are told apart by body and not by host.
beforeAll(async () => {
  await new Promise<void>((resolve) => server.listen(0, resolve));
  const url = `http://localhost:${(server.address() as AddressInfo).port}`;
  Object.assign(config, { dorarPhotoUrl: url, dorarVideoUrl: url });
});
beforeEach(() => {
  received.length = 0;
  answers = {};
  Messenger.token = 'secret';
  diag.mockClear();
});
afterAll(() => void server.close());

test('a photo goes in one form, with its progress', async () => {
  const onProgress = vi.fn();
  expect(await uploadPhoto(photo(), { onProgress })).toBe('/media/p.jpg');
  const [{ method, headers, body }] = received;
  expect([method, headers.authorization, headers.accept]).toEqual([
    'POST',
    'Bearer secret',
    'application/json',
  ]);
  // The form carries the file and the GraphQL query as separate parts.
  expect(body).toContain('name="photo"; filename="a.png"\r\nContent-Type: image/png\r\n\r\nbytes');
  expect(body).toContain('name="query"\r\n\r\nmutation { uploadPhoto { id, photo_original } }\r\n');
  expect(onProgress).toHaveBeenLastCalledWith(1);
});

test('a video goes in three steps, of which the middle one has no header of ours', async () => {
  expect(await uploadVideo(asset(), 3)).toBe(7);
  expect(received.map(({ path, headers }) => [path, headers.authorization])).toEqual([
    ['/', 'Bearer secret'],
    ['/signed', undefined],
    ['/', 'Bearer secret'],
  ]);
  expect(received[1]).toMatchObject({ method: 'PUT', body: 'bytes' });
  // The signed address gets the bare bytes: neither the token nor a content type goes with them.
  expect(received[1].headers['content-type']).toBeUndefined();
  const { query } = JSON.parse(received[2].body);
  const url = JSON.stringify(`${config.dorarVideoUrl}/signed`);
  // `lastModified` is the current time, so its 13 digits are replaced before comparing. The rest
  // is matched exactly, including the order of the arguments.
  expect(query.replace(/lastModified: \d{13}/, 'lastModified: NOW')).toBe(
    `mutation { videoUploaded(signedUrl: ${url}, name: "a \\"b\\".mp4", lastModified: NOW, size: 5, type: "video/mp4", userId: 3) }`,
  );
  // A video is reported once even when it succeeds, with the status of its PUT.
  expect(diag.mock.calls).toEqual([[expect.objectContaining({ status: 200, size: 5 })]]);
});

test('clips and posters tell their length', async () => {
  const voice = asset({ kind: 'audio', mime: 'audio/mp4', durationMs: 900.5, size: undefined });
  expect(await uploadStoreOnlyMedia(voice, 3)).toBe('a-1');
  expect(await uploadPosterFrame(asset().uri, 'a.mp4', 3)).toBe('a-1');
  // 900.5 ms is rounded to 901, and an unknown size is sent as 0. The quotes are escaped because
  // the raw JSON body is searched, not the parsed query.
  expect(received[2].body).toContain('durationMs: 901, size: 0, type: \\"audio/mp4\\", userId: 3)');
  // Index 5 is the announcement of the second upload, after three requests for the voice clip. The
  // poster's size of 5 was measured from its file.
  expect(received[5].body).toContain('durationMs: 1, size: 5, type: \\"image/jpeg\\", userId: 3)');
});

/**
 * These are functions so that the file is made and sent inside the test, after `beforeEach` has
 * reset the shared state.
 */
const sendPhoto = () => uploadPhoto(photo());
const sendVideo = () => uploadVideo(asset(), 3);
const sendVoice = () => uploadStoreOnlyMedia(asset({ kind: 'audio' }), 3);

// Each row gives the exact error, the upload to run and the answer that provokes it. Ids are
// checked by type: a `videoId` of "7" is refused, as a number is expected.
test.each<[string, () => Promise<unknown>, Record<string, Answer>]>([
  ['uploadPhoto: HTTP 415 (auth=sent): no photo', sendPhoto, { uploadPhoto: [415, 'no photo'] }],
  [
    'uploadPhoto: uploadPhoto: malformed response (auth=sent) body=<html>',
    sendPhoto,
    { uploadPhoto: [200, '<html>'] },
  ],
  [
    'uploadPhoto: uploadPhoto: no photo_original in response (auth=sent) body=null',
    sendPhoto,
    { uploadPhoto: [200, 'null'] },
  ],
  ['video gqapi: HTTP 500', sendVideo, { 'query { getUrlToUpload }': [500, ''] }],
  ['getUrlToUpload: no url', sendVideo, { 'query { getUrlToUpload }': [200, {}] }],
  ['uploadVideo: PUT HTTP 403', sendVideo, { bytes: [403, ''] }],
  [
    'videoUploaded: no data ({"data":{"videoUploaded":{"videoId":7}}})',
    sendVideo,
    { videoUploaded: [200, { data: { videoUploaded: { videoId: 7 } } }] },
  ],
  [
    'videoUploaded: no videoId ({"videoId":"7"})',
    sendVideo,
    { videoUploaded: [200, { data: { videoUploaded: '{"videoId":"7"}' } }] },
  ],
  ['uploadStoreOnlyMedia: PUT HTTP 500', sendVoice, { bytes: [500, ''] }],
  [
    'audioUploaded: no public_id ({"public_id":""})',
    sendVoice,
    { audioUploaded: [200, { data: { audioUploaded: '{"public_id":""}' } }] },
  ],
])('%s', async (message, send, unusual) => {
  answers = unusual;
  // An `Error` is compared by its whole message, where a plain string would match a part of it.
  await expect(send()).rejects.toThrow(new Error(message));
});

test('what the server finds too large fails with a text for the user', async () => {
  // The video still gets its signed address, and the 413 meets its PUT. The limit in the text
  // depends on the asset's kind: 10 for the photo, 200 for the video.
  answers = { uploadPhoto: [413, ''], bytes: [413, ''] };
  await expect(sendPhoto()).rejects.toThrow(
    new MediaUserError('Файл слишком большой (максимум 10 МБ)'),
  );
  await expect(sendVideo()).rejects.toThrow(
    new MediaUserError('Файл слишком большой (максимум 200 МБ)'),
  );
});

test('a question whose answer is lost fails, so that the user can try again', async () => {
  vi.useFakeTimers();
  const asking = vi.spyOn(globalThis, 'fetch').mockReturnValue(new Promise(() => {}));
  // The expectation is attached before the clock moves; otherwise the rejection would come with
  // nobody handling it.
  const lost = expect(sendVideo()).rejects.toThrow('No answer');
  // Exactly the limit that `askVideoServer` sets for an answer.
  await vi.advanceTimersByTimeAsync(60_000);
  await lost;
  asking.mockRestore();
  vi.useRealTimers();
});

test('a photo without a token is sent all the same, and a file that is gone or empty is not', async () => {
  Messenger.token = null;
  answers = { uploadPhoto: [401, ''] };
  await expect(sendPhoto()).rejects.toThrow('uploadPhoto: HTTP 401 (auth=none): ');
  expect(received[0].headers.authorization).toBeUndefined();

  const gone = photo();
  localFiles.discardFile(gone.uri);
  await expect(uploadPhoto(gone)).rejects.toThrow('upload source is gone: ');
  await expect(uploadPhoto(photo({ uri: keepBlob(new Blob()) }))).rejects.toThrow('is empty');
  // The one request is the photo refused with 401. The other two files failed the check of their
  // source before anything was sent.
  expect(received).toHaveLength(1);
});

test.each(['a logout', 'a removal'])('%s ends an upload between its steps', async (reason) => {
  // A video upload asks four times: before the query for the address, on entering `putBinary`,
  // right before the PUT, and before the announcement.
  let steps = 0;
  const isWanted = () => {
    steps += 1;
    // Here the callback itself still answers true, so what stops the upload is the session check
    // that `uploadVideo` adds to it.
    if (steps === 4 && reason === 'a logout') endSession();
    return steps < 4 || reason === 'a logout';
  };
  // The fourth question comes before the announcement.
  await expect(uploadVideo(asset(), 3, { isWanted })).rejects.toThrow('no longer wanted');
  expect(received.map(({ path }) => path)).toEqual(['/', '/signed']);
});

test('a file outside the folders of the app is sent from a copy, which is gone afterwards', async () => {
  const copy = keepBlob(new Blob(['bytes of the copy']));
  vi.spyOn(localFiles, 'appFolders').mockReturnValue(['file:///app/cache/', '']);
  const copying = vi.spyOn(localFiles, 'copyToCache').mockResolvedValue(copy);
  // With a refused PUT the upload fails, which shows that the copy is discarded then too.
  answers = { bytes: [500, ''] };
  const video = asset({ uri: 'file:///gallery/a.mp4' });
  await expect(uploadVideo(video, 3)).rejects.toThrow('PUT HTTP 500');
  // The number comes from a counter that the module keeps across uploads, so the pattern takes
  // any.
  expect(copying).toHaveBeenCalledWith(video.uri, expect.stringMatching(/^upload-\d+\.mp4$/));
  expect(received[1].body).toBe('bytes of the copy');
  expect(await localFiles.fileInfo(copy)).toEqual({ exists: false });
});

test.each([
  ['file:///app/cache/a.mp4', false],
  ['file:///gallery/a.mp4', true],
  ['content://media/1', false],
  ['https://host/a.mp4', false],
])('%s needs a copy: %s', (uri, isNeeded) =>
  expect(needsCacheCopy(uri, ['', 'file:///app/cache/'])).toBe(isNeeded),
);

// The extension starts at the last dot, so 'a.b.mp4' gives '.mp4'. A dot at index 0 doesn't count,
// which leaves '.mp4' without an extension.
test.each([
  ['voice-900.m4a', 'upload-0.m4a'],
  ['a.b.mp4', 'upload-0.mp4'],
  ['clip', 'upload-0'],
  ['.mp4', 'upload-0'],
])('the copy of %s is called %s', (name, copy) => expect(cacheCopyName(name, 0)).toBe(copy));
