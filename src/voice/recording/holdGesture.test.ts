/*
 * Checks the arithmetic of a hold at its edges: where the button begins to resist, where
 * cancelling and locking trigger, which axis a drag claims and how a hold ends.
 */
import {
  cancelProgress,
  claimAxis,
  holdOffset,
  holdOutcome,
  isCancelTriggered,
  isLockTriggered,
  lockProgress,
  lockRise,
} from './holdGesture';

// Past its limit the button moves a fifth as far: 200 to the left gives 136 + 64 × 0.2 = 148.8.
test('the button follows the finger, and reluctantly beyond a point', () => {
  expect([50, -100, -200].map(holdOffset)).toEqual([0, 100, 148.8]);
  expect([50, -80, -138].map(lockRise)).toEqual([0, 80, 98]);
  expect([0, 28, 112, 148.8].map(cancelProgress)).toEqual([0, 0.25, 1, 1]);
  expect([111.9, 112].map(isCancelTriggered)).toEqual([false, true]);
  // Wrapped because `map` would pass the index as the trigger.
  expect([71, 72].map((rise) => isLockTriggered(rise))).toEqual([false, true]);
  expect([lockProgress(18), lockProgress(28, 56), lockProgress(99)]).toEqual([0.25, 0.5, 1]);
});

// An axis needs 24 pixels and a lead of more than 8: 30 against 25 claims none, 34 against 25
// cancels.
test.each([
  ['a short way', 'none', -20, -20, 'none'],
  ['neither clearly left nor up', 'none', -30, -25, 'none'],
  ['to the left', 'none', -34, -25, 'cancel'],
  ['up', 'none', -10, -24, 'lock'],
  ['to the right and down', 'none', 90, 90, 'none'],
  ['up after the slide to the left has begun', 'cancel', 0, -90, 'cancel'],
] as const)('%s', (_, claimed, x, y, expected) => expect(claimAxis(claimed, x, y)).toBe(expected));

test.each([
  [true, 150, true, 'locked'],
  [false, 120, false, 'cancel'],
  [false, 20, true, 'stop'],
  [false, 20, false, 'interrupted'],
] as const)('locked %s, slid %i, lifted %s: %s', (isLocked, offset, isLifted, expected) =>
  expect(holdOutcome(isLocked, offset, isLifted)).toBe(expected),
);
