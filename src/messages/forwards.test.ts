/*
 * Feeds hand-made records, many of them incomplete or of the wrong type, to the functions that
 * build quotes, collect authors, recognise a bot's messages and make the card of a shared post.
 * The casts let a record break its declared type, since the functions check the fields at run
 * time.
 */
import { forwardAuthorIds, forwardQuotes, isBotAuthored } from './forwards';
import { sharedPostCard } from './sharedPost';
import type { Attachment, Message } from './types';

const forward = (fields: object) => ({ type: 'forward', ...fields }) as Attachment;
/**
 * A height of 0 is no usable length, so the quote leaves out the width as well.
 */
const photo = { type: 'image', url: 'https://media/1.jpg', width: 10, height: 0 };

test('a quote takes what can be shown and drops the rest', () => {
  const attachments = [
    null,
    photo,
    { type: 'image' },
    { type: 'video', url: null, id: 5 },
    { type: 'video', url: null },
    { type: 'audio', url: 'a' },
    { type: 'audio', url: 'b', durationMs: 2, waveform: [99] },
    { type: 'videoNote', url: 'c', durationMs: 3, dimension: '400' },
  ];
  // Both lists hold the photo, yet the quote has it once: `media` is not read beside an
  // `attachments` array.
  const message = { text: 'a &lt; b', attachments, media: [photo] };
  // The first audio has no duration, so the second is taken. The waveform `[99]` and the dimension
  // `'400'` fail their checks and vanish without taking their records along.
  expect(forwardQuotes([forward({ user: { id: 4, name: 'Анна' }, message })])).toEqual([
    {
      userId: 4,
      name: 'Анна',
      channel: null,
      text: 'a < b',
      media: [
        { type: 'image', url: photo.url },
        { type: 'video', url: null, id: 5, imageUrl: null },
      ],
      audio: { type: 'audio', url: 'b', durationMs: 2 },
      videoNote: { type: 'videoNote', url: 'c', durationMs: 3 },
    },
  ]);
});

test('a quote reads older and broken records', () => {
  const older = forward({ channel: { id: 3, title: '' }, message: { media: [photo] } });
  const broken = forward({ user: 'x', message: null, channel: { id: '3' } });
  expect(forwardQuotes([older, broken])).toMatchObject([
    { channel: { id: 3, title: null }, media: [{ url: photo.url }], text: '' },
    { channel: null, userId: null, name: null, media: [], audio: null },
  ]);
});

test('authors are people, each once', () => {
  // The second 5 is a repeat, 0 is no valid id, and 9 stands beside a channel, which counts as the
  // source instead.
  const by = (id: number, channel?: object) => forward({ user: { id }, channel });
  expect(forwardAuthorIds([by(5), by(2), by(5), by(0), by(9, { id: 1 })])).toEqual([5, 2]);
});

test.each([
  [{ from: 9 }, 1, true],
  [{ from: 9 }, 9, false],
  [{ from: 9, to: 9 }, 9, true],
  [{ from: 1, to: 9 }, 1, false],
])('a message %j in the chat with bot 9, read by %i', (fields, me, expected) => {
  expect(isBotAuthored({ id: 1, date: 1, ...fields } as Message, 9, me)).toBe(expected);
});

test('a shared post shows its contents only while it is available', () => {
  const post = (fields: object) =>
    ({ type: 'post', post: { text: 'a &amp; b', attachments: [photo], ...fields } }) as Attachment;
  // The record with id 0 is passed over, and the card comes from the next one.
  const card = sharedPostCard([post({ id: 0 }), post({ id: 8, available: true, authorId: 2 })]);
  expect(card).toMatchObject({ postId: 8, authorId: 2, isWall: false, text: 'a & b' });
  expect(card?.media).toHaveLength(1);
  expect(sharedPostCard([post({ id: 8, available: 'true' })])).toMatchObject({
    available: false,
    text: '',
    media: [],
  });
  expect(sharedPostCard([post({ id: '8' })])).toBeNull();
});
