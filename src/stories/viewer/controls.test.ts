/*
 * Drives the story controls on fake time and checks when they ask for another story, and whether
 * the current one runs or waits. A test shows a story, moves the clock, reports pauses, media or
 * taps, and then looks at the shared mocks or the state of the run. Mocks and clock start afresh
 * before each test, so times count from its start. The last tests call the pure gesture functions
 * directly, with points and speeds.
 */
import { createStoryControls } from './controls';
import { draggedBy, releaseTarget, tapTarget } from './gestures';
import { storyStage } from './stage';

const PHONE = storyStage(400, 800, false);
const TABLET = storyStage(1280, 800, true);
const BOTH = { hasPrev: true, hasNext: true };
const NONE = { hasPrev: false, hasNext: false };

const onNext = vi.fn();
const onPrev = vi.fn();
const photo = { id: 1, durationMs: 5000, hasMedia: false };
const video = { id: 2, durationMs: 12_000, hasMedia: true };

const play = (story: typeof photo) => {
  const controls = createStoryControls({ onNext, onPrev });
  controls.show(story);
  return controls;
};
/** When the next story comes, in milliseconds from the start of the test. */
const timeOfNext = () => {
  // Ends at the first call, or with null once no timer is left that could bring one.
  while (!onNext.mock.calls.length && vi.getTimerCount()) vi.advanceTimersToNextTimer();
  return onNext.mock.calls.length ? performance.now() : null;
};

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
});
afterEach(() => vi.useRealTimers());

test('a story waits as long as anything holds it, and goes on from there', () => {
  const controls = play(photo);
  vi.advanceTimersByTime(2000);
  controls.setPause('menu', true);
  controls.setPause('caption', true);
  vi.advanceTimersByTime(60_000);
  controls.setPause('menu', false);
  vi.advanceTimersByTime(60_000);
  // Two holds overlapped, so lifting one was not enough: 2000 of 5000 ms are played.
  expect(controls.share()).toBe(0.4);
  controls.setPause('caption', false);
  // The last hold ends at 122,000 ms, with 3000 ms still to play.
  expect(timeOfNext()).toBe(125_000);
});

test('a story that has ended asks for the next one once', () => {
  const controls = play(photo);
  expect(timeOfNext()).toBe(5000);
  // Lifting a pause sets the timer anew only if time is left, and the ended story counts as fully
  // played.
  controls.setPause('menu', true);
  controls.setPause('menu', false);
  vi.advanceTimersByTime(60_000);
  expect(onNext).toHaveBeenCalledTimes(1);
  controls.show({ ...photo, id: 9 });
  expect(controls.share()).toBe(0);
  vi.advanceTimersByTime(5000);
  expect(onNext).toHaveBeenCalledTimes(2);
});

// A wait lasts at most 8 s. In the last case 2 s are played by 5000, the wait ends at 13,000, and
// the other 10 s end at 23,000. The repeated report at 6000 must not restart the wait, or it would
// be 24,000.
test.each([
  ['comes after 3 s', [[3000, true]], 15_000],
  ['does not come', [], 20_000],
  [
    'comes after 3 s, stops after 2 more, and does not go on',
    [
      [3000, true],
      [5000, false],
      [6000, false],
    ],
    23_000,
  ],
] as const)('a video that %s', (_, reports, end) => {
  const controls = play(video);
  for (const [time, isReady] of reports) {
    vi.advanceTimersByTime(time - performance.now());
    // That of another story changes nothing.
    controls.setReady(1, !isReady);
    controls.setReady(2, isReady);
  }
  expect(timeOfNext()).toBe(end);
});

test('the time of a video that is buffering again after the wait runs on', () => {
  const controls = play(video);
  vi.advanceTimersByTime(8000);
  controls.setReady(2, true);
  controls.setReady(2, false);
  // The wait is used up until another story is shown.
  expect(controls.getRun().isPaused).toBe(false);
});

test('a photo that can’t be had takes its time, but nobody has seen it', () => {
  const controls = play({ ...photo, hasMedia: true });
  // Ready and missing at once: nothing to wait for, but nothing to see either.
  controls.setReady(1, true, true);
  expect([controls.seenId(), controls.getRun().isPaused]).toEqual([null, false]);
  controls.setReady(1, true);
  expect(controls.seenId()).toBe(1);
});

test('a finger that holds a story steps nowhere when it is lifted', () => {
  const controls = play(photo);
  controls.hold(true);
  vi.advanceTimersByTime(30_000);
  controls.hold(false);
  vi.advanceTimersByTime(500);
  // This tap comes too soon after the lift and is swallowed; the one 300 ms later counts.
  controls.tap(300, PHONE, BOTH);
  expect(onNext).not.toHaveBeenCalled();
  vi.advanceTimersByTime(300);
  controls.tap(300, PHONE, BOTH);
  expect(onNext).toHaveBeenCalledTimes(1);
});

test('a story that ends while a tap leads on takes no other one with it', () => {
  const controls = play(photo);
  vi.advanceTimersByTime(4999);
  controls.tap(300, PHONE, BOTH);
  vi.advanceTimersByTime(50);
  // Replaces the timer that the tap has set, and the new story gets its full 5000 ms.
  controls.show({ ...photo, id: 9 });
  expect(onNext).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(4999);
  expect(onNext).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(1);
  expect(onNext).toHaveBeenCalledTimes(2);
});

test('a tap on the card stops the story, and the next story runs', () => {
  const controls = play(photo);
  controls.tap(640, TABLET, BOTH);
  expect(controls.getRun()).toEqual({ id: 1, isPaused: true });
  // Another id drops the pause made by the tap; other pauses would stay.
  controls.show(video);
  controls.setReady(2, true);
  expect(controls.getRun()).toEqual({ id: 2, isPaused: false });
  controls.show(null);
  expect(vi.getTimerCount()).toBe(0);
});

// On the phone the border is 0.3 * 400 = 120, and neighbours don't matter. The card covers 443 up
// to, but not including, 837.
test.each([
  [100, PHONE, NONE, 'prev'],
  [130, PHONE, NONE, 'next'],
  [442, TABLET, BOTH, 'prev'],
  [442, TABLET, NONE, null],
  [443, TABLET, NONE, 'pause'],
  [837, TABLET, BOTH, 'next'],
  [837, TABLET, NONE, null],
])('case %#: a tap at %d', (x, stage, neighbours, target) => {
  expect(tapTarget(x, stage, neighbours)).toBe(target);
});

// A quarter of 400 makes 100 points the limit for a slow drag. Limits are exclusive: 60 down or 12
// sideways is not enough.
test.each([
  ['straight down', [0, 70, 0], BOTH, 'close'],
  ['not far enough down', [0, 60, 0], BOTH, 'rest'],
  ['up', [0, -200, 0], BOTH, 'rest'],
  ['further left than down, but not far', [-80, 70, 0], BOTH, 'rest'],
  ['the same, quickly', [-80, 70, -501], BOTH, 'next'],
  ['the same, without a next story', [-80, 70, -501], NONE, 'rest'],
  ['far to the left', [-101, 0, 0], BOTH, 'next'],
  ['far to the right', [101, 0, 0], BOTH, 'prev'],
  ['quickly back again', [-80, 0, 900], BOTH, 'rest'],
  ['quickly, but hardly at all', [12, 0, 900], BOTH, 'rest'],
] as const)('a drag %s', (_, [x, y, speed], neighbours, target) => {
  expect(releaseTarget({ x, y, speed }, 400, neighbours)).toBe(target);
});

test('the stories follow a finger sideways, and hardly beyond their end', () => {
  const ways = [draggedBy(-100, 20, BOTH), draggedBy(-100, 20, NONE), draggedBy(50, 80, BOTH)];
  expect(ways).toEqual([-100, -35, 0]);
});
