import {
  audioAttachment,
  carryVideoPosters,
  mediaAttachments,
  mediaCellThumb,
} from './attachments';
import type { Attachment, Message } from './types';

const withMedia = (attachments: unknown, imageUrl?: string) =>
  ({ id: 1, date: 1, attachments, imageUrl }) as Message;

const photo: Attachment = { type: 'image', url: 'https://media/1.jpg' };

test('an old picture address stands in for missing photos and videos only', () => {
  const call = { type: 'call' };
  expect(mediaAttachments(withMedia([call, photo], 'old'))).toEqual([photo]);
  expect(mediaAttachments(withMedia([call], 'old'))).toEqual([{ type: 'image', url: 'old' }]);
  expect(mediaAttachments(withMedia('broken'))).toEqual([]);
  expect(mediaAttachments(withMedia([null, photo]))).toEqual([photo]);
});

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

test('posters follow their video by its place among photos and videos', () => {
  const video = (imageUrl?: string): Attachment => ({ type: 'video', url: null, imageUrl });
  const call: Attachment = { type: 'call', media: 'audio', outcome: 'missed' };
  const before = [call, photo, video('first'), video('second')];
  expect(carryVideoPosters([photo, video(), call, video('own')], before)).toEqual([
    photo,
    video('first'),
    call,
    video('own'),
  ]);
  expect(carryVideoPosters([video(), video()], before)).toEqual([video(), video('first')]);
});

test.each([
  [{ type: 'image', url: '//media/1.jpg' }, 'https://media/1.jpg'],
  [{ type: 'video', url: 'https://v', imageUrl: 'https://poster' }, 'https://poster'],
  [{ type: 'video', url: 'https://v', imageUrl: null }, 'https://v'],
  [{ type: 'video', url: null }, null],
])('the thumbnail of %j', (media, expected) => {
  expect(mediaCellThumb(media)).toBe(expected);
});
