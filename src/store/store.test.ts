/*
 * Checks which dispatches of a waiting thunk still count after the session has changed under it.
 * Each case starts `late`, lets something happen while it waits, then resolves its promise and
 * compares both the returned value and `auth.error`. A new store before each test keeps one case's
 * session out of the next.
 */
import { authActions } from '@/session/slice';

import { endSession, outlivesSession } from './sameSession';
import { createStore } from './store';
import type { AppThunk } from './types';

const ANNA = 1;
const BORIS = 2;

const { loggedOut, setError, tokenExtended, tokenReceived } = authActions;

let store: ReturnType<typeof createStore>;
const signIn = (userId: number) => store.dispatch(tokenReceived({ jwt: 'token', userId }));
const logOut = () => {
  endSession();
  store.dispatch(loggedOut());
};

beforeEach(() => {
  store = createStore();
});

const inner = (): AppThunk<Promise<string>> => async (dispatch) => {
  dispatch(setError('inner'));
  return 'result';
};

/** Writes after a wait, by itself and through another thunk, whose result it gives. */
const late =
  (wait: Promise<void>): AppThunk<Promise<string | undefined>> =>
  async (dispatch) => {
    await wait;
    dispatch(setError('late'));
    return dispatch(inner());
  };

/** What happens while the thunk waits, and whether its writes still count. */
const cases: [string, boolean, () => void, (() => void)?][] = [
  ['nothing', true, () => undefined],
  ['the token is renewed', true, () => store.dispatch(tokenExtended('newer'))],
  ['the user logs out', false, logOut],
  ['another user signs in', false, () => [logOut(), signIn(BORIS)]],
  ['the same user signs in again', false, () => [logOut(), signIn(ANNA)]],
  ['a signed-out user signs in', true, () => signIn(BORIS), logOut],
  ['one signs in and out again', false, () => [signIn(BORIS), logOut()], logOut],
];

test.each(cases)('a thunk waits while this happens: %s', async (_, counts, meanwhile, before) => {
  signIn(ANNA);
  before?.();
  let answer = () => {};
  // The Promise executor runs at once, so `answer` already holds the resolver when `meanwhile`
  // runs.
  const running = store.dispatch(late(new Promise((resolve) => (answer = resolve))));
  meanwhile();
  answer();
  // When writes count, 'inner' overwrites 'late' and 'result' comes back; otherwise both
  // dispatches are dropped and the error stays null.
  expect(await running).toBe(counts ? 'result' : undefined);
  expect(store.getState().auth.error).toBe(counts ? 'inner' : null);
});

test('the thunk that ends the session can tidy up after it', async () => {
  signIn(ANNA);
  await store.dispatch(
    outlivesSession<Promise<void>>(async (dispatch) => {
      // The session is over before the wait, so `loggedOut` comes from a thunk whose session has
      // ended, which `outlivesSession` has to let through.
      endSession();
      await null;
      dispatch(loggedOut());
    }),
  );
  expect(store.getState().auth.phase).toBe('loggedOut');
});
