/*
 * Checks with tables of cases how a tile's measures and marks turn into a kind, an avatar size and
 * a spoken label, and how a series of touches turns into callbacks. The touch cases run on a fake
 * clock and compare the whole list of callbacks, so one too many fails as well as one missing.
 */
import { resolveTileSize, tileAvatarSize, tileLabel, type ParticipantMarks } from './tileLook';
import { createTouchSorter } from './touches';

// Both bounds belong to the grid: 160 is not below the least width and 320 is not above the most.
test.each([
  [NaN, 'strip'],
  [159.9, 'strip'],
  [160, 'grid'],
  [320, 'grid'],
  [320.1, 'main'],
])('a tile %d wide is of the kind %s', (width, size) => {
  expect(resolveTileSize(width)).toBe(size);
});

// 63 × 0.34 rounds to 21 and is raised to 28; 200 gives 68, which a strip caps at 36.
test.each([
  [63, 'strip', 28],
  [200, 'strip', 36],
  [169, 'grid', 57],
  [400, 'main', 96],
] as const)('in a tile %d high (%s) the avatar takes %d', (height, size, avatar) => {
  expect(tileAvatarSize(height, size)).toBe(avatar);
});

test.each<[string, Partial<ParticipantMarks>]>([
  ['Аня', { quality: 'good', cameraOn: true }],
  ['Аня, микрофон выключен, слабое соединение', { micEnabled: false, quality: 'poor' }],
  [
    'Аня, Переподключение…, камера выключена, говорит, закреплён, показывают всем',
    { state: 'reconnecting', cameraOn: false, speaking: true, pinned: true, spotlighted: true },
  ],
])('a screen reader hears "%s"', (label, marks) => {
  expect(tileLabel({ name: 'Аня', micEnabled: true, ...marks })).toBe(label);
});

describe('of taps, double taps and long presses exactly one counts', () => {
  // The fake clock moves Date.now too, by which the sorter measures how long a finger stayed.
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  const heard: string[] = [];
  const tap = () => void heard.push('tap');
  const all = {
    onPress: tap,
    onDoublePress: () => void heard.push('double'),
    onLongPress: () => void heard.push('long'),
  };
  /** Each finger stays and then leaves for so many milliseconds. */
  const touch = (
    touches: Parameters<ReturnType<typeof createTouchSorter>['up']>[0],
    ...ms: number[]
  ) => {
    const sorter = createTouchSorter();
    for (let i = 0; i < ms.length; i += 2) {
      sorter.down();
      vi.advanceTimersByTime(ms[i]);
      sorter.up(touches);
      vi.advanceTimersByTime(ms[i + 1]);
    }
    // Emptying the shared list keeps one case's callbacks out of the next.
    return heard.splice(0).join(' ');
  };

  // Numbers alternate between holding and pausing. The third tap of three starts afresh, because
  // the second `down` has already cleared the first tap's timer.
  test.each([
    ['', [50, 200]],
    ['tap', [50, 400]],
    ['double', [50, 200, 50, 400]],
    // The second finger came in time, but left late.
    ['double', [50, 250, 200, 400]],
    ['tap tap', [50, 400, 50, 400]],
    ['double tap', [50, 100, 50, 100, 50, 400]],
    ['long', [600, 400]],
  ])('"%s" after %j', (what, ms) => expect(touch(all, ...ms)).toBe(what));

  test('a tap counts at once where nobody waits for a second one', () => {
    expect(touch({ onPress: tap }, 50, 0)).toBe('tap');
  });
});
