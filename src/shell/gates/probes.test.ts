// @vitest-environment jsdom
// What the signed-in screens ask the server when a session begins.
import { act } from 'react';

import { Messenger } from '@/lib/messenger';
import { needsOnboarding } from '@/session/onboarding';
import { authActions } from '@/session/slice';
import { connectionActions } from '@/store/connectionSlice';

import { useOnboardingProbe } from './useOnboardingProbe';
import { renderHook } from '../../../test/renderHook';
import { signedIn } from '../../../test/signedIn';
import { fetchSupportInfo } from '../support/requests';
import { supportActions } from '../support/slice';

let session: Awaited<ReturnType<typeof signedIn>>;

// Each test gets a session of its own, so neither the state nor the prepared server answers reach
// the next one.
beforeEach(async () => {
  session = await signedIn(1);
});
afterEach(() => session.close());

// The store begins with 5, which tells a cleared id from an untouched one. A good reply with a
// negative, textual or missing id clears it to null; a refused reply leaves the 5, whatever id it
// carries.
test.each([
  [{ status: true, support: { botId: 7 } }, 7],
  [{ status: true, support: { botId: -3 } }, null],
  [{ status: true, support: { botId: '7' } }, null],
  [{ status: true }, null],
  [{ status: false, support: { botId: 7 } }, 5],
])('support as told by %j', async (reply, botId) => {
  session.dispatch(supportActions.botIdReceived(5));
  session.server.faults.answerNext('getSupportInfo', reply);
  await session.dispatch(fetchSupportInfo());
  expect(session.state().support.botId).toBe(botId);
});

describe('the username step', () => {
  // The probe asks only when connected and authenticated, so both are set before the hook is
  // rendered.
  const begin = async () => {
    session.dispatch(connectionActions.setStatus('connected'));
    session.dispatch(authActions.setPhase('authenticated'));
    return renderHook(session.store, useOnboardingProbe);
  };

  // A refused reply counts as "nothing owed" even though it says `needsOnboarding: true`. The
  // result is false and not null, so the probe would take it for an answer and stop asking.
  test.each([
    [{ status: true, needsOnboarding: true, freshProfile: true }, true, true],
    [{ status: true }, false, false],
    [{ status: false, errors: ['INTERNAL'], needsOnboarding: true }, false, false],
  ])('as told by %j', async (reply, owed, freshProfile) => {
    session.server.faults.answerNext('getOnboardingState', reply);
    expect(await session.dispatch(needsOnboarding())).toBe(owed);
    expect(session.state().auth).toMatchObject({ needsOnboarding: owed, freshProfile });
  });

  test('is asked for until there is an answer, once per session', async () => {
    // Only the timeouts are faked, as the pause between tries uses them.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const emit = vi.spyOn(Messenger, 'emit').mockRejectedValue(new Error('timed out'));
    const asks = () => emit.mock.calls.length;
    const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
    const { unmount } = await begin();
    // Asks at 0, 2000 and 4000 ms. The last pause ends at 6000 ms and the tries are used up, so
    // the remaining time adds none.
    await pass(10_000);
    expect(asks()).toBe(3);

    // Two separate `act` calls let React render the lost connection first. In one batch the hook
    // could see no change, and its effect wouldn't run again.
    const reconnect = async () => {
      await act(async () => void session.dispatch(connectionActions.setStatus('disconnected')));
      await act(async () => void session.dispatch(connectionActions.setStatus('connected')));
    };
    // A new connection brings a new round of tries. The fourth ask still fails; the answer is put
    // in place during the pause after it, so the fifth one succeeds.
    await reconnect();
    emit.mockResolvedValue({ status: true });
    await pass(2000);
    expect(asks()).toBe(5);
    // Once there is an answer, a new connection asks nothing more.
    await reconnect();
    await pass(10_000);
    expect(asks()).toBe(5);

    // Leaving the `authenticated` phase makes the hook forget its answer, so even the same user is
    // asked about again: the sixth ask.
    await act(async () => void session.dispatch(authActions.setPhase('loggedOut')));
    await act(async () => void session.dispatch(authActions.setPhase('authenticated')));
    expect(asks()).toBe(6);
    await unmount();
    vi.useRealTimers();
    emit.mockRestore();
  });
});
