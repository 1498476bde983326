/*
 * Checks that a pending path is handed out once and only to a fitting user; the path lives in a
 * module variable, so each test consumes what it has set.
 */
import { consumePendingRoute, setPendingRoute } from './pendingRoute';

// The last two paths are refused and leave the link before them in place. It was stored without a
// user, so user 1 may have it.
test('the last place worth coming back to is returned to once', () => {
  for (const path of ['/chat/user/5', '/u/anna?start=1', '/delete-account', '/choose-username']) {
    setPendingRoute(path);
  }
  expect(consumePendingRoute(1)).toBe('/u/anna?start=1');
  expect(consumePendingRoute(1)).toBeNull();
});

test('what one user had opened is nothing for the next', () => {
  setPendingRoute('/s/code', 1);
  expect(consumePendingRoute(1)).toBe('/s/code');
  setPendingRoute('/s/code', 1);
  expect(consumePendingRoute(2)).toBeNull();
  expect(consumePendingRoute(1)).toBeNull();
});
