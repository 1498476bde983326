import { consumePendingRoute, setPendingRoute } from './pendingRoute';

test('the last place worth coming back to is returned to once', () => {
  ['/chat/user/5', '/u/anna?start=1', '/delete-account', '/choose-username'].forEach(
    setPendingRoute,
  );
  expect(consumePendingRoute()).toBe('/u/anna?start=1');
  expect(consumePendingRoute()).toBeNull();
});
