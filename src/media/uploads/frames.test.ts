/*
 * Checks the conversion of pictures and the stills taken from videos, with decoding and deletion
 * replaced by spies. Most tests hold a decode open or make it fail, then look at what comes back
 * and which temporary files are deleted. The gate for remote videos lives in the module, so a
 * decode left open keeps its place in it beyond the end of a test.
 */
import * as localFiles from '@/platform/files/localFiles';
import * as frames from '@/platform/video/videoFrame';
import { endSession } from '@/store/sameSession';

import type { LocalAsset } from './assets';
import { toUploadable, videoDisplayDims, videoFrames, videoThumbnail } from './frames';

const discard = vi.spyOn(localFiles, 'discardFile').mockReturnValue();
const decode = vi.spyOn(frames, 'videoFrame');
/**
 * The address names its source, so a test can tell whose frame it got.
 */
const frameOf = (uri: string, width = 4) => ({ uri: `frame of ${uri}`, width, height: 3 });

beforeEach(() => {
  // Some tests replace the decoder for good, so each starts with the answering one again. For
  // `discard` only the calls are forgotten, and its stub stays.
  decode.mockReset().mockImplementation(async (uri) => frameOf(uri));
  discard.mockClear();
});
afterEach(() => void vi.useRealTimers());

test.each<[Partial<LocalAsset>, string | null]>([
  [{ name: 'a.png', mime: 'image/png' }, null],
  [{ name: 'a.jpg', mime: 'image/jpg' }, null],
  [{ name: 'a.mov', mime: 'video/quicktime', kind: 'video' }, null],
  [{ name: 'a.b.webp', mime: 'image/webp' }, 'a.b.jpg'],
  [{ name: 'photo', mime: 'image/heic' }, 'photo.jpg'],
])('%o is converted to %s', async (fields, name) => {
  // The size and the ownership mark are there to be lost: a converted copy must not carry the byte
  // count of its original.
  const asset = { uri: 'file:///a', kind: 'image', size: 9, ownedCopy: true, ...fields };
  const result = await toUploadable(asset as LocalAsset);
  // The very same object is expected, not an equal one: nothing is converted.
  if (!name) return expect(result).toBe(asset);
  expect(result).toEqual({ uri: expect.any(String), kind: 'image', mime: 'image/jpeg', name });
});

test('three remote videos are decoded at a time, each once', async () => {
  // Keeps each decode open until the test ends it, by address.
  const ends = new Map<string, () => void>();
  decode.mockImplementation(
    (uri) => new Promise((resolve) => ends.set(uri, () => resolve(frameOf(uri)))),
  );
  // Five requests for four videos. Both for "3" share one decode, so they take one place, and "4"
  // has to wait.
  const all = ['1', '2', '3', '3', '4'].map((name) => videoThumbnail(`https://${name}#t=1`));
  // The part after "#" is cut off before decoding.
  await vi.waitFor(() => expect([...ends.keys()]).toEqual(['https://1', 'https://2', 'https://3']));
  // Ending "3" answers both of its requests and frees the place for "4".
  ends.get('https://3')!();
  expect(await Promise.all([all[2], all[3]])).toEqual(Array(2).fill('frame of https://3'));
  await vi.waitFor(() => expect(ends.has('https://4')).toBe(true));
  // A finished decode isn't remembered, so "3" is decoded again: 1, 2, 3, 4 and 3 make five.
  void videoThumbnail('https://3#t=1');
  for (const end of ends.values()) end();
  await vi.waitFor(() => expect(decode).toHaveBeenCalledTimes(5));
});

test('a remote video that never answers has no poster, and lets the next one in', async () => {
  vi.useFakeTimers();
  decode.mockReturnValue(new Promise(() => {}));
  const posters = ['1', '2', '3', '4'].map((name) => videoThumbnail(`http://slow/${name}`));
  // Two rounds of the ten-second limit, since the fourth video gets its place only after an
  // earlier one has given up.
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await Promise.all(posters)).toEqual(Array(4).fill(undefined));
});

test('a video outside the folders of the app is decoded from a copy, which goes in any case', async () => {
  // With just this folder as the app's own, the gallery file counts as outside and has to be
  // copied.
  vi.spyOn(localFiles, 'appFolders').mockReturnValueOnce(['file:///app/']);
  const copying = vi.spyOn(localFiles, 'copyToCache').mockResolvedValueOnce('file:///app/copy');
  // The decoder fails after the copy was made, so its deletion can't depend on success.
  decode.mockRejectedValueOnce(new Error('no video'));
  expect(await videoThumbnail('file:///gallery/a.mov#t=1')).toBeUndefined();
  expect(copying).toHaveBeenCalledWith(
    'file:///gallery/a.mov',
    expect.stringMatching(/^upload-vt\d+\.mp4$/),
  );
  expect(discard).toHaveBeenCalledWith('file:///app/copy');
});

test('the display size leaves no frame behind', async () => {
  expect(await videoDisplayDims('blob:a')).toEqual({ width: 4, height: 3 });
  // A frame without a width gives no size, but its file must go too, which makes two deletions in
  // all.
  decode.mockResolvedValueOnce(frameOf('b', 0));
  expect(await videoDisplayDims('blob:b')).toBeUndefined();
  expect(discard).toHaveBeenCalledTimes(2);
});

test('a frame that is ready only after the logout is deleted', async () => {
  let end = () => {};
  decode.mockImplementation((uri) => new Promise((resolve) => (end = () => resolve(frameOf(uri)))));
  const poster = videoThumbnail('blob:a');
  // The logout comes while the decode is still open. `newFile` notices it when the frame arrives,
  // deletes it and throws, which the caller gets as undefined.
  endSession();
  end();
  expect(await poster).toBeUndefined();
  expect(discard).toHaveBeenCalledWith('frame of blob:a');
});

test('a filmstrip goes on after a frame that fails', async () => {
  decode.mockImplementation(async (uri, timeMs) => {
    if (timeMs === 10) throw new Error('no frame');
    return { ...frameOf(uri), uri: `${timeMs}` };
  });
  const told = vi.fn();
  await videoFrames('blob:a', [0, 10, 20], told);
  // The failed frame is still told under its own index, so later stills keep their places in the
  // strip.
  expect(told.mock.calls).toEqual([
    [0, '0'],
    [1, undefined],
    [2, '20'],
  ]);
});
