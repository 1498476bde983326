/*
 * Checks the gallery's plain functions, from the library's raw answers to the rules for picking.
 * Only expo-media-library is faked: the phone's platform module runs for real between it and
 * library.ts, so the first tests cover both layers at once. The later tests call the functions of
 * library.ts and selection.ts directly, mostly from tables of cases.
 */
import { getAlbumsAsync, getAssetsAsync } from 'expo-media-library/legacy';

import { fetchAlbums, mimeFromName, pickedFromGalleryAsset, RECENT_ALBUM } from './library';
import {
  appendAssetPage,
  galleryPermissionAction,
  galleryTileAction,
  toggleSelection,
} from './selection';

vi.mock('expo-media-library/legacy', () => ({ getAlbumsAsync: vi.fn(), getAssetsAsync: vi.fn() }));
// The phone's own module, where the other tests have the browser's.
vi.mock('@/platform/gallery/gallery', () => vi.importActual('../../platform/gallery/gallery.ts'));

const { fetchRecentAssets } = await import('@/platform/gallery/gallery');

/**
 * Serves a single call, so each test has to queue its answer before it fetches. The paging fields
 * are spread beside the assets, as in the library's own page.
 */
const libraryGives = (assets: object[], paging: object) =>
  vi.mocked(getAssetsAsync).mockResolvedValueOnce({ assets, ...paging } as never);

test('what the library says becomes what the gallery lists and what is uploaded', async () => {
  libraryGives(
    [
      {
        id: '7',
        uri: 'file:///storage/DCIM/100% моё #1?.HEIC',
        mediaType: 'photo',
        filename: 'IMG_0001.HEIC',
        duration: 0,
        width: 0,
        height: 300,
      },
      { id: '8', uri: 'file:///a/b', mediaType: 'video', filename: '', duration: 0.1236 },
    ],
    { hasNextPage: true, endCursor: '2' },
  );
  // The four arguments come back below as first, the two media types, album and after.
  const { assets, endCursor } = await fetchRecentAssets(2, true, 'trips', '0');
  expect(vi.mocked(getAssetsAsync)).toHaveBeenLastCalledWith({
    first: 2,
    mediaType: ['photo', 'video'],
    sortBy: [
      ['modificationTime', false],
      ['default', false],
    ],
    album: 'trips',
    after: '0',
  });
  expect(endCursor).toBe('2');
  // The library gives seconds: 0.1236 s is 123.6 ms, which is rounded to 124.
  expect(assets[1].durationMs).toBe(124);

  const [photo, video] = assets.map(pickedFromGalleryAsset);
  // The library's width of 0 means no known size here: it is falsy, so pickedFromGalleryAsset
  // leaves the key out, while the height of 300 stays.
  expect(photo).toEqual({
    uri: 'file:///storage/DCIM/100%25%20%D0%BC%D0%BE%D1%91%20%231%3F.HEIC',
    type: 'image',
    mimeType: 'image/heic',
    fileName: 'IMG_0001.HEIC',
    height: 300,
  });
  // Decoded, the last part of the path is the file's name again. A raw # would have begun the
  // URL's fragment and cut the name short.
  expect(new URL(photo.uri).pathname.split('/').map(decodeURIComponent).at(-1)).toBe(
    '100% моё #1?.HEIC',
  );
  expect(video).toEqual({ uri: 'file:///a/b', type: 'video' });
});

// In the first case a cursor of '60' is dropped because hasNextPage is false. Null is what makes
// the sheet's readMore stop.
test.each([
  [{ hasNextPage: false, endCursor: '60' }, null],
  [{ hasNextPage: true, endCursor: '' }, null],
])('the last page has no cursor: %j', async (paging, cursor) => {
  libraryGives([], paging);
  expect((await fetchRecentAssets(60, false)).endCursor).toBe(cursor);
});

test('empty albums are left out', async () => {
  vi.mocked(getAlbumsAsync).mockResolvedValueOnce([
    { id: 'a', title: 'Пусто', assetCount: 0 },
    { id: 'b', title: 'Camera', assetCount: 5 },
  ] as never);
  // The recent album stays although its own count is 0, since fetchAlbums puts it in front of what
  // readAlbums returns.
  expect(await fetchAlbums()).toEqual([RECENT_ALBUM, { id: 'b', title: 'Camera', count: 5 }]);
});

// Only the last extension counts, so archive.tar.gz is looked up as gz. An unknown one, such as
// mkv, falls back to video/mp4 for a video and to nothing for an image. Letters outside a to z
// make no extension, and constructor must not find the property that every object inherits.
test.each([
  ['clip.MOV', 'video', 'video/quicktime'],
  ['movie.mkv', 'video', 'video/mp4'],
  ['scan.bmp', 'image', undefined],
  ['archive.tar.gz', 'image', undefined],
  ['VID', 'video', undefined],
  ['name.', 'video', undefined],
  ['photo.конец', 'video', undefined],
  ['odd.constructor', 'image', undefined],
  [undefined, 'video', undefined],
] as const)('the type of %s, a %s: %s', (name, kind, type) => {
  expect(mimeFromName(name, kind)).toBe(type);
});

// Each letter is an id. Taking one out comes before the check for room, so 'abc' with room for 2
// can still lose its 'a'.
test.each([
  ['ab', 'c', 3, 'abc'],
  ['abc', 'b', 3, 'ac'],
  ['abc', 'd', 3, 'abc'],
  // Room may have gone since.
  ['abc', 'a', 2, 'bc'],
  ['', 'a', 0, ''],
])('picked %o, then %s with room for %i: %o', (before, id, max, after) => {
  expect(toggleSelection([...before], id, max)).toEqual([...after]);
});

// Three gestures, two counts and two values of hasPreview make 12 cases. The first is a tap with
// none picked and a preview, the only one that isn't a toggle.
test('a tap looks at a photo only while none is picked and there is a preview', () => {
  const actions = (['tap', 'longPress', 'ring'] as const).flatMap((gesture) =>
    [0, 1].flatMap((picked) =>
      [true, false].map((hasPreview) => galleryTileAction(picked, gesture, hasPreview)),
    ),
  );
  expect(actions).toEqual(['preview', ...Array(11).fill('toggle')]);
});

test('a page that begins with what is known adds only the rest, and nothing at all leaves the list', () => {
  const asset = (id: string) => ({ id, uri: id, kind: 'image' as const, durationMs: 0 });
  const list = [asset('a'), asset('b')];
  const ids = appendAssetPage(list, [asset('b'), asset('c')]).map(({ id }) => id);
  expect(ids).toEqual(['a', 'b', 'c']);
  // The very same array must come back, not an equal copy, so toBe is used.
  expect(appendAssetPage(list, [asset('a')])).toBe(list);
});

// Without a permission yet the answer is to ask: only a canAskAgain that is exactly false leads to
// the settings.
test.each([
  [undefined, 'request'],
  [{ granted: true, canAskAgain: false }, 'none'],
  [{ granted: false, canAskAgain: true }, 'request'],
  [{ granted: false, canAskAgain: false }, 'settings'],
] as const)('with the permission %j one can %s', (permission, action) => {
  expect(galleryPermissionAction(permission)).toBe(action);
});
