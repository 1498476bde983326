/*
 * Checks how picked files become assets, above all what is filled in when the picker leaves fields
 * out. Names come from the file name, then the address, then a default by type; the type in turn
 * is read from that name.
 */
import { pickedToAssets, type PickedAsset } from './picked';

const photo: PickedAsset = { uri: 'file:///d/ABC.jpg', type: 'image' };

// `toStrictEqual` also rejects keys that are present but undefined, so unknown fields must be
// absent. A width of 0 drops the height of 10 with it.
test.each<[string, PickedAsset, object]>([
  ['a bare photo', photo, { kind: 'image', name: 'ABC.jpg', mime: 'image/jpeg' }],
  [
    'everything known',
    {
      ...photo,
      fileName: 'IMG_0012.HEIC',
      mimeType: 'image/heic',
      fileSize: 12,
      width: 4,
      height: 3,
      ownedCopy: true,
    },
    {
      kind: 'image',
      name: 'IMG_0012.HEIC',
      mime: 'image/heic',
      size: 12,
      width: 4,
      height: 3,
      ownedCopy: true,
    },
  ],
  [
    'a video without a name',
    { uri: 'content://media/17', type: 'video' },
    { kind: 'video', name: 'video.mp4', mime: 'video/mp4' },
  ],
  [
    'nothing known, and said so',
    { ...photo, fileSize: null, width: 0, height: 10 },
    { kind: 'image', name: 'ABC.jpg', mime: 'image/jpeg' },
  ],
])('%s', (_, picked, asset) =>
  expect(pickedToAssets([picked])).toStrictEqual([{ uri: picked.uri, ...asset }]),
);

// The last non-empty part between slashes, "?" and "#" counts if it has a dot: "v=1" has none,
// "x.y" does.
test.each([
  ['file:///d/a.jpg/', 'a.jpg'],
  ['file:///d/b.jpg?v=1', 'photo.jpg'],
  ['file:///d/b.jpg#x.y', 'x.y'],
  ['', 'photo.jpg'],
])('%s is called %s', (uri, name) =>
  expect(pickedToAssets([{ ...photo, uri }])[0].name).toBe(name),
);

// "image/jpeg" and "image/png" go out as they are; anything else is converted first.
test.each([
  ['a.PNG', 'image/jpeg'],
  ['a', 'image/jpeg'],
  ['a.avif', 'image/avif'],
  ['a.b.DNG', 'image/dng'],
])('%s without a type counts as %s', (fileName, mime) =>
  expect(pickedToAssets([{ ...photo, fileName }])[0].mime).toBe(mime),
);
