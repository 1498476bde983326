/*
 * Checks how attachments are read from a message and how they are carried from one version of it
 * to the next. The readers have to cope with malformed records, while the carrying functions must
 * keep this device's files with the right item. Both work on plain values, so no store is needed.
 */
import {
  applyEditedMedia,
  audioAttachment,
  carryShown,
  mediaAttachments,
  mediaCellThumb,
} from './attachments';
import type { Attachment, Message } from './types';

/**
 * The cast lets through attachments that break the type, such as a string or a list with null in
 * it.
 */
const withMedia = (attachments: unknown, imageUrl?: string) =>
  ({ id: 1, date: 1, attachments, imageUrl }) as Message;

const photo: Attachment = { type: 'image', url: 'https://media/1.jpg' };
const video = (id: number, url: string | null = null): Attachment => ({ type: 'video', url, id });

// A call is neither photo nor video, so a message with nothing else still falls back on
// `imageUrl`. With a photo present, "old" is ignored.
test('an old picture address stands in for missing photos and videos only', () => {
  const call = { type: 'call' };
  expect(mediaAttachments(withMedia([call, photo], 'old'))).toEqual([photo]);
  expect(mediaAttachments(withMedia([call], 'old'))).toEqual([{ type: 'image', url: 'old' }]);
  expect(mediaAttachments(withMedia('broken'))).toEqual([]);
  expect(mediaAttachments(withMedia([null, photo]))).toEqual([photo]);
});

// What passes is a list of 1 to 100 whole numbers from 0 to 31, or no waveform at all. A bad one
// costs only the waveform: the audio itself stays playable.
test.each([
  [[0, 31], true],
  [Array(100).fill(5), true],
  [undefined, true],
  [Array(101).fill(5), false],
  [[], false],
  [[3.5], false],
  [[-1], false],
  [[32], false],
  [['3'], false],
])('a waveform that can not be drawn is dropped: %j', (waveform, isKept) => {
  const audio = { type: 'audio', url: 'a', durationMs: 1, waveform };
  const read = audioAttachment(withMedia([photo, audio]));
  expect(read).toEqual(isKept ? audio : { type: 'audio', url: 'a', durationMs: 1 });
});

test('the files of this device follow their photos and videos by place', () => {
  const video = (file?: string): Attachment => ({ type: 'video', url: null, localPosterUri: file });
  const call: Attachment = { type: 'call', media: 'audio', outcome: 'missed' };
  const before = [call, photo, video('first'), video('second')];
  // Calls have places of their own, so the call in front doesn't shift the photo and the video.
  expect(carryShown([photo, video(), call], before)).toEqual([photo, video('first'), call]);
  // The first video meets the old photo, gets nothing from it and still uses up its place. The
  // second one therefore meets "first", and "second" is left over.
  expect(carryShown([video(), video()], before)).toEqual([video(), video('first')]);
});

// Ids decide when both sides have one, which is why video 5 stays the same after its address
// appears. Without ids the addresses are compared.
test.each<[string, Attachment, Attachment, boolean]>([
  ['the same photo', photo, photo, true],
  ['another photo', photo, { ...photo, url: 'https://media/2.jpg' }, false],
  ['a video in its place', photo, { type: 'video', url: null }, false],
  ['a video that can be played now', video(5), video(5, 'https://media/5'), true],
  ['another video', video(5), video(6), false],
])('after an edit, a file goes on standing for its own item only: %s', (_, old, edited, stays) => {
  const own = { localUri: 'file:///own' };
  const before = [{ ...old, ...own } as Attachment];
  // Spreading `false` adds nothing, so an item that doesn't match is expected without `localUri`.
  expect(applyEditedMedia(before, [edited])).toEqual([{ ...edited, ...(stays && own) }]);
});

test.each([
  [{ type: 'image', url: '//media/1.jpg' }, 'https://media/1.jpg'],
  [{ type: 'video', url: 'https://v', imageUrl: 'https://poster' }, 'https://poster'],
  [{ type: 'video', url: 'https://v', imageUrl: null }, 'https://v'],
  [{ type: 'video', url: null }, null],
])('the thumbnail of %j', (media, expected) => {
  expect(mediaCellThumb(media)).toBe(expected);
});
