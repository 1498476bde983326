/*
 * Checks that picked media survives its trip through route text and that the publishing limits
 * hold at their edges. Decoding gives back a valid pick, drops bad optional fields and answers
 * null when a required one is unusable.
 */
import {
  captionLeft,
  decodeStoryMedia,
  encodeStoryMedia,
  showsCounter,
  storyBlockReason,
  type StoryMediaParam,
} from './storyMedia';

/**
 * The %25 must come back untouched: decoded once more, the path would name another file.
 */
const asset = {
  uri: 'file:///100%25.jpg',
  kind: 'image',
  name: 'a.jpg',
  mime: 'image/jpeg',
} as const;
const photo: StoryMediaParam = { kind: 'image', asset };
const video = (durationMs?: number): StoryMediaParam => ({ ...photo, kind: 'video', durationMs });

test('what was picked arrives as it was, without what nobody may say from outside', () => {
  const media = { ...video(5000), asset: { ...asset, size: 7, width: 3, height: 4 } };
  expect(decodeStoryMedia(encodeStoryMedia(media))).toEqual(media);
  const odd = { ...asset, size: 0, width: 3, ownedCopy: true, extra: 1 };
  expect(decodeStoryMedia(JSON.stringify({ ...photo, durationMs: -1, asset: odd }))).toEqual(photo);
});

test.each([
  undefined,
  '',
  'photo',
  '[]',
  'null',
  '{"kind":"image"}',
  JSON.stringify({ ...photo, kind: 'audio' }),
  JSON.stringify({ ...photo, asset: { ...asset, mime: '' } }),
])('%j is no media', (text) => expect(decodeStoryMedia(text)).toBeNull());

// The third row breaks both limits, which fixes the order: video length before caption. A fox is
// two UTF-16 units but counts as one character, so 200 still fit.
test.each([
  [null, 'ф'.repeat(201), 'no-media'],
  [video(60_000), '', null],
  [video(60_001), 'ф'.repeat(201), 'video-too-long'],
  [video(), '', null],
  [photo, '🦊'.repeat(200), null],
  [photo, '🦊'.repeat(201), 'caption-too-long'],
])('%j with %s: %s', (media, caption, reason) => {
  expect(storyBlockReason(media, caption)).toBe(reason);
});

test('the counter shows when the end is near', () => {
  // 179 characters leave 21, one too many for the counter; 180 leave exactly 20.
  expect([179, 180, 201].map((length) => showsCounter('ф'.repeat(length)))).toEqual([
    false,
    true,
    true,
  ]);
  expect(captionLeft('ф'.repeat(201))).toBe(-1);
});
