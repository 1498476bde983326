/*
 * Checks that an update without a time changes the online flag but leaves the earlier 100 in
 * place.
 */
import { presenceActions, presenceReducer } from './presenceSlice';

test('going offline keeps the time when the user was last seen', () => {
  const state = presenceReducer(
    undefined,
    presenceActions.setManyOnline([
      { userId: 5, online: true, lastSeen: 100 },
      { userId: 5, online: false, lastSeen: null },
    ]),
  );
  expect(state.online.get(5)).toBe(false);
  expect(state.lastSeen.get(5)).toBe(100);
});
