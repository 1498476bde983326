// @vitest-environment jsdom
import { AccessibilityInfo, type View } from 'react-native';

import type { Pixels } from '@/platform/viewSnapshot/pixels';
import * as sizes from '@/platform/windowSize';

import { dissolveMessage } from './dissolveMessage';
import { removeDissolve, runningDissolves } from './jobs';

/**
 * The factory of `vi.mock` is lifted above the imports, so the mock it hands out has to be created
 * in `vi.hoisted` to exist by then.
 */
const readPixels = vi.hoisted(() => vi.fn());
vi.mock('@/platform/viewSnapshot/readPixels', () => ({ readPixels }));

/** 100 points wide, with three pixels each. */
const picture = (alpha = 255): Pixels => ({
  width: 300,
  height: 60,
  data: new Uint8Array(300 * 60 * 4).fill(alpha),
});

/**
 * A real DOM element with `measureInWindow` put on it, so that the same object can be measured and
 * have its style checked. `y` is the top edge in the window.
 */
const bubble = (width = 100, height = 20, y = 50) => {
  const element = document.createElement('div');
  const measureInWindow = (report: (...place: number[]) => void) => report(10, y, width, height);
  return Object.assign(element, { measureInWindow }) as unknown as View & HTMLElement;
};

const isMotionReduced = vi.spyOn(AccessibilityInfo, 'isReduceMotionEnabled');

beforeEach(() => {
  vi.spyOn(sizes, 'windowSize').mockReturnValue({ width: 412, height: 915 });
  isMotionReduced.mockResolvedValue(false);
  readPixels.mockResolvedValue(picture());
});

test('a bubble gives way to its particles, and stays away until it is brought back', async () => {
  const view = bubble();
  const isOver = vi.fn();
  const dissolving = dissolveMessage(7, view);
  void dissolving.then(isOver);
  await vi.waitFor(() => expect(runningDissolves()).toHaveLength(1));
  const [job] = runningDissolves();
  expect(job).toMatchObject({
    rect: { x: 10, y: 50, width: 100, height: 20 },
    scale: 3,
    durationMs: 1200,
  });
  // Four points at three pixels each: the preset's `particlePx` is multiplied by the scale, 300 /
  // 100 = 3, before the picture is cut.
  expect(job.particles[0].size).toBe(12);
  expect(isOver).not.toHaveBeenCalled();

  // Showing the particles hides the bubble and starts the head start of 350 ms; only then does the
  // promise resolve. Removing the job does not bring the bubble back: that takes a call of the
  // function the promise gave.
  job.onShown?.();
  expect(view.style.opacity).toBe('0');
  await vi.waitFor(() => expect(isOver).toHaveBeenCalled());
  removeDissolve(job.key);
  expect(view.style.opacity).toBe('0');
  (await dissolving)();
  expect(view.style.opacity).toBe('');
});

test('one message can dissolve twice at a time', async () => {
  void dissolveMessage(7, bubble());
  void dissolveMessage(7, bubble());
  await vi.waitFor(() => expect(new Set(runningDissolves().map(({ key }) => key)).size).toBe(2));
  // Removing replaces the list and does not change it in place, so this loop still walks the old
  // one to its end.
  runningDissolves().forEach(({ key }) => removeDissolve(key));
});

// Without a third entry the view is undefined. Two rows sit right on a limit: a bubble at -20 with
// a height of 20 ends at 0, which is no longer in the window, and an alpha of 39 is one below the
// least that leaves a particle.
test.each<[string, () => unknown, (View | undefined)?]>([
  ['motion is reduced', () => isMotionReduced.mockResolvedValue(true), bubble()],
  ['it can not be known whether it is', () => isMotionReduced.mockRejectedValue('no'), bubble()],
  ['the bubble is gone', () => {}],
  ['the bubble has no size', () => {}, bubble(0, 0)],
  ['the bubble is above the window', () => {}, bubble(100, 20, -20)],
  ['no picture can be taken', () => readPixels.mockRejectedValue(new Error('no')), bubble()],
  ['the picture is clear', () => readPixels.mockResolvedValue(picture(39)), bubble()],
])('nothing is drawn and nobody waits when %s', async (_, arrange, view) => {
  arrange();
  await dissolveMessage(7, view);
  expect(runningDissolves()).toEqual([]);
});
