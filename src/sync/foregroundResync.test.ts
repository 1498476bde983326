// @vitest-environment jsdom
import { Messenger } from '@/lib/messenger';
import { authActions } from '@/session/slice';
import { createStore } from '@/store/store';

import { attachForegroundResync } from './foregroundResync';
import { filledStore } from '../../test/sampleEvents';

/**
 * The spies are made once for all tests. The rejection ends a connection attempt at once, since
 * the tests count only how often one was begun.
 */
const reconnect = vi.spyOn(Messenger, 'authenticated').mockRejectedValue(new Error('offline'));
vi.spyOn(Messenger, 'connectAnonymous').mockResolvedValue();

let visibility = 'visible';
vi.spyOn(document, 'visibilityState', 'get').mockImplementation(
  () => visibility as DocumentVisibilityState,
);
const show = (state: 'visible' | 'hidden') => {
  visibility = state;
  document.dispatchEvent(new Event('visibilitychange'));
};

let detach = () => {};
beforeEach(() => {
  vi.useFakeTimers();
  reconnect.mockClear();
});
afterEach(() => {
  detach();
  vi.useRealTimers();
});

// The limit itself counts as long enough: 2999 ms starts nothing, 3000 ms connects once. The
// negative row gives `awayMs` -3,600,000, which counts as a long absence.
test.each([
  ['a short look elsewhere', 2999, 0],
  ['a while', 3000, 1],
  ['a while in which the clock was put back', -3_600_000, 1],
])('after %s', (_, awayMs, connections) => {
  detach = attachForegroundResync(filledStore());
  show('hidden');
  // Moves only the clock and fires no timers.
  vi.setSystemTime(Date.now() + awayMs);
  show('visible');
  expect(reconnect).toHaveBeenCalledTimes(connections);
  // Without a moment in the background there is nothing to catch up with.
  show('visible');
  // The first return has set `leftAt` to null, so this one counts as 0 ms away.
  expect(reconnect).toHaveBeenCalledTimes(connections);
});

test('nobody is signed in', () => {
  const store = createStore();
  // Takes the phase out of 'unknown'; otherwise the return would run `bootstrap`, as in the next
  // test.
  store.dispatch(authActions.tokenRestored(null));
  detach = attachForegroundResync(store);
  show('hidden');
  vi.advanceTimersByTime(60_000);
  show('visible');
  expect(reconnect).not.toHaveBeenCalled();
});

test('a session that could not be read at the start is read again', async () => {
  const store = createStore();
  detach = attachForegroundResync(store);
  show('hidden');
  show('visible');
  // `waitFor` moves the fake timers on by itself between its tries.
  await vi.waitFor(() => expect(store.getState().auth.phase).toBe('loggedOut'));
});
