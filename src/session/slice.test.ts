/*
 * Runs lists of actions through the auth reducer and looks at the state that comes out. The cases
 * cover which phases the start of a session may replace, and what is left after a logout.
 */
import { authActions, authReducer } from './slice';

type Action = Parameters<typeof authReducer>[1];

/**
 * The undefined state makes the reducer begin from its initial one, and no reducer answers to
 * 'start'.
 */
const after = (...actions: Action[]) =>
  actions.reduce(authReducer, authReducer(undefined, { type: 'start' }));

const start = authActions.sessionStarted({ userId: 5, role: 'user' });

test('the start of a session opens every gate but the one for the phone', () => {
  expect(after(authActions.setPhase('inviteRequired'), start).phase).toBe('authenticated');
  expect(after(authActions.setPhase('phoneRequired'), start)).toMatchObject({
    phase: 'phoneRequired',
    userId: 5,
  });
});

test('a logout forgets everything but how the last code came', () => {
  const state = after(
    authActions.codeRequested({ phone: '+70000000001', mode: 'CALL' }),
    authActions.tokenReceived({ jwt: 'a.b.c', userId: 5 }),
    authActions.setNeedsOnboarding(true),
    authActions.loggedOut(),
  );
  // Differs from the initial state only in its phase, so `mode` has to be added below.
  const untouched = after(authActions.tokenRestored(null));
  expect(state).toEqual({ ...untouched, mode: 'CALL' });
  expect(state.phase).toBe('loggedOut');
});
