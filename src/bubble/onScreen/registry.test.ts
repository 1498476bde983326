/*
 * Runs the registry without React: a row counts as on screen only when it was reported viewable
 * and the screen is shown.
 */
import { createOnScreenMessages } from './registry';

test('rows are on screen while they can be seen and their screen is shown', () => {
  const registry = createOnScreenMessages();
  registry.setViewable(['a', 'b']);
  expect(registry.isOnScreen('a')).toBe(false);
  registry.setShown(true);
  expect(['a', 'c', undefined].map(registry.isOnScreen)).toEqual([true, false, false]);
  registry.setShown(false);
  expect(registry.isOnScreen('a')).toBe(false);
  registry.setShown(true);
  expect(registry.isOnScreen('a')).toBe(true);
});

test('listeners hear of every report, but of the screen only when it changes', () => {
  const registry = createOnScreenMessages();
  const listener = vi.fn();
  const unsubscribe = registry.subscribe(listener);
  // A new registry starts as not shown, so this changes nothing and tells nobody.
  registry.setShown(false);
  expect(listener).toHaveBeenCalledTimes(0);
  registry.setShown(true);
  registry.setViewable([]);
  registry.setViewable([]);
  // One call for the screen and two for the reports, though both reports were equally empty.
  expect(listener).toHaveBeenCalledTimes(3);
  unsubscribe();
  registry.setShown(false);
  expect(listener).toHaveBeenCalledTimes(3);
});
