/*
 * Checks that overlapping locks and releases leave the screen as the last call wanted, and that a
 * refused release can be made up for. The fake screen answers slowly and keeps what it was last
 * told in `held`. The module under test keeps its state between tests, so each one ends with a
 * release.
 */
import { lockToCurrentOrientation, releaseOrientationLock } from './orientationLock';

/** A screen that takes its time, and longer for the first wish than for the second. */
const screen = vi.hoisted(() => ({ held: undefined as number | undefined, delay: 100, fails: 0 }));
const slowly = async (change: () => void) => {
  // Halved with each change: 50 ms, then 25. Without the queue a release would overtake the lock
  // before it.
  const delay = (screen.delay /= 2);
  await new Promise((resolve) => setTimeout(resolve, delay));
  // Counts down the refusals still to come.
  if (screen.fails-- > 0) throw new Error('The system refuses');
  change();
};
vi.mock('@/platform/orientation', () => ({
  currentOrientation: async () => 3,
  lockOrientation: (lock: number) => slowly(() => (screen.held = lock)),
  restoreDeclaredPolicy: () => slowly(() => (screen.held = undefined)),
}));

const DO = { lock: lockToCurrentOrientation, release: releaseOrientationLock };

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(screen, { delay: 100, fails: 0 });
});
// After the refused release below, this is the next one, and the check here shows that it worked.
afterEach(async () => {
  void releaseOrientationLock();
  await vi.runAllTimersAsync();
  expect(screen.held).toBeUndefined();
  vi.useRealTimers();
});

test.each<[calls: string, pause: number, held?: number]>([
  ['lock', 0, 3],
  ['lock release', 0],
  ['lock release', 10],
  ['lock release lock', 0, 3],
  ['lock release lock', 10, 3],
  ['lock lock release', 10],
  ['release lock release lock', 10, 3],
])('%s, %i ms apart: the last one counts', async (calls, pause, held) => {
  // Calls aren't awaited, so they overlap. In `lock release lock` at 10 ms, the first lock lasts
  // until 50; by then the release is outdated and skipped, and the second lock runs.
  for (const call of calls.split(' ')) {
    void DO[call as keyof typeof DO]();
    await vi.advanceTimersByTimeAsync(pause);
  }
  await vi.runAllTimersAsync();
  expect(screen.held).toBe(held);
});

test('what the system refused is tried again by the next release', async () => {
  void DO.lock();
  await vi.runAllTimersAsync();
  screen.fails = 1;
  void DO.release();
  await vi.runAllTimersAsync();
  expect(screen.held).toBe(3);
});
