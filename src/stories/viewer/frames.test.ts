/*
 * Checks what becomes of a post on its way to the screen: its media, how long it is shown, its
 * progress bars, its age and the size of its card. The functions are pure, so each test is a table
 * of inputs and results, and even the clock is passed in as a number.
 */
import type { Attachment } from '@/messages/types';

import { storyCardLayout } from './cardLayout';
import { barFill, formatStoryAge, storyDurationMs, toStoryFrame } from './frames';

// Image addresses are trimmed and brought to https, while that of the video stays as it came.
test.each<[string, unknown[], object]>([
  [
    'a photo',
    [{ type: 'image', url: ' //host/a.jpg ' }],
    { kind: 'image', imageUrl: 'https://host/a.jpg', videoUrl: null },
  ],
  [
    'a video',
    [{ type: 'video', url: 'http://host/a.mp4', imageUrl: 'http://host/a.jpg', durationMs: 7000 }],
    {
      kind: 'video',
      imageUrl: 'https://host/a.jpg',
      videoUrl: 'http://host/a.mp4',
      videoDurationMs: 7000,
    },
  ],
  [
    'a video that is being prepared',
    [{ type: 'video', imageUrl: 'https://host/a.jpg' }],
    { kind: 'video', imageUrl: 'https://host/a.jpg', videoUrl: null, videoDurationMs: null },
  ],
  ['nothing', [], { kind: 'image', imageUrl: null, videoUrl: null }],
])('a frame shows %s', (_, attachments, media) => {
  const text = { id: 5, authorId: 2, text: 'Утро', created: 100, edited: 0 };
  const post = { ...text, attachments: attachments as Attachment[], commentCount: 3 };
  expect(toStoryFrame(post)).toMatchObject({ ...text, ...media });
});

// A photo ignores the length. A video is cut at 60,000 ms, and without a positive, finite length
// it gets a photo's 5000.
test.each([
  ['image', 90_000, 5000],
  ['video', 12_000, 12_000],
  ['video', 90_000, 60_000],
  ['video', 0, 5000],
  ['video', null, 5000],
  ['video', NaN, 5000],
] as const)('%s of %s ms is shown for %d ms', (kind, length, shown) => {
  expect(storyDurationMs(kind, length)).toBe(shown);
});

test('bars are full before the story in view and empty after it', () => {
  expect([0, 1, 2].map((index) => barFill(index, 1, 0.4))).toEqual([1, 0.4, 0]);
  expect([-1, 2].map((progress) => barFill(1, 1, progress))).toEqual([0, 1]);
});

test.each([
  [-30, 0, 'только что'],
  [59, 0, 'только что'],
  [61, 0, '1 мин назад'],
  [7200, 5, '2 ч назад · изменено'],
  [86_400, 0, 'вчера'],
  [3 * 86_400, 0, '3 дн назад'],
])('a story that is %d s old: edited %d, "%s"', (age, edited, text) => {
  const created = 1_800_000_000;
  // The extra 999 ms must be rounded away: 59 s may not turn into a minute.
  expect(formatStoryAge(created, edited, (created + age) * 1000 + 999)).toBe(text);
});

// In the first window the height decides: 800 - 24 - 76 = 700, and 700 * 9 / 16 gives 394. In the
// second, 960 high would need 540, but only 600 - 2 * 120 = 360 is there, so the height shrinks to
// 640.
test.each([
  [
    1280,
    800,
    { cardW: 394, cardH: 700, clipW: 618, slideW: 410, stageLeft: 331, cardLeft: 443, cardTop: 24 },
  ],
  [600, 1200, { cardW: 360, cardH: 640, clipW: 584, slideW: 376, stageLeft: 8, cardLeft: 120 }],
])('in a window of %d by %d the card leaves room around it', (width, height, layout) => {
  expect(storyCardLayout(width, height)).toMatchObject({ ...layout, reelInset: 112 });
});
