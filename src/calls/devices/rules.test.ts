/*
 * Runs the screen and keyboard rules over the call phases; a null phase, like an ended one, keeps
 * the screen neither lit nor dark.
 */
import type { CallRecord } from '../types';
import { keepKeyboardDown, keepScreenAwake, proximityScreenOff } from './rules';

test.each<[CallRecord['phase'] | null, isLit: boolean, isDarkAtEar: boolean]>([
  [null, false, false],
  ['incoming', true, false],
  ['outgoing', true, false],
  ['active', true, true],
  ['ended', false, false],
])('phase %s: the screen stays lit: %j, goes dark at the ear: %j', (phase, isLit, isDarkAtEar) => {
  expect(keepScreenAwake(phase)).toBe(isLit);
  // Without a medium the call counts as audio; the loudspeaker or video is each enough to keep the
  // screen from going dark, even in the active phase.
  expect(proximityScreenOff(phase, false)).toBe(isDarkAtEar);
  expect(proximityScreenOff(phase, true)).toBe(false);
  expect(proximityScreenOff(phase, false, 'video')).toBe(false);
});

test('the keyboard stays down while a call covers the app', () => {
  expect(keepKeyboardDown('active', true, false)).toBe(true);
  expect(keepKeyboardDown('active', true, true)).toBe(false);
  expect(keepKeyboardDown('incoming', false, false)).toBe(false);
  expect(keepKeyboardDown(null, true, false)).toBe(false);
});
