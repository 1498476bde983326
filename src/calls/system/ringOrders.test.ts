// @vitest-environment jsdom
/**
 * Push, event, answer, sign-in and start-up may come in any order; in each the phone rings once, and one thing
 * comes of it. `SEED=7 npx vitest run src/calls/system/ringOrders.test.ts` repeats a single order.
 */
import { Messenger } from '@/lib/messenger';
import { secureStorage } from '@/lib/storage';
import { callScreenUser } from '@/platform/calls/callScreen.web';
import { authActions } from '@/session/slice';
import { createStore } from '@/store/store';

import { resetCallsOnLogout } from '../control/reset';
import { ingestIncomingRing } from '../control/rings';
import { callsActions } from '../slice';
import { handleCallPush } from './pushes/handleCallPush';
import { tieCalls } from './systemCalls';

/**
 * Each play moves the clock by 75 s plus at most 6 × 0.4 s of pauses, so 1000 plays take up to
 * 77,400 s. The sign-in stored once at the start is dated 86,400 s ahead; many more plays would
 * outlast it.
 */
const ORDERS = 1000;
const ME = 1;
const CALLER = 2;
const RING_MS = 45_000;

/**
 * Repeatable dice: the same seed gives the same draws. For seed 1 the state goes from 7919 to
 * 382258049, about 0.178 of the modulus, and that first draw is thrown away. A seed of 0 would
 * stay at 0 for ever. Draws stay below 1, so oneOf never runs past the end of its list.
 */
const diceOf = (seed: number) => {
  let state = seed * 7919;
  const random = () => (state = (state * 48271) % 2147483647) / 2147483647;
  random();
  return { random, oneOf: <T>(list: readonly T[]) => list[Math.floor(random() * list.length)] };
};

/**
 * Only the middle part carries data; `exp` is in seconds, a day ahead of the clock at the time of
 * the call.
 */
const tokenFor = (user: number) =>
  `.${btoa(JSON.stringify({ user, exp: Date.now() / 1000 + 86_400 }))}.${'x'.repeat(8)}`;

/** One call from Ilya to Anna, as the server sees it. */
const placeCall = (callId: string, failures: number) => {
  // Shared with play, which also changes the state when the caller or another device acts, and
  // reads it at the end.
  const call = { state: 'ringing', asked: [] as string[] };
  let failed = 0;
  const answer = (type: string) => {
    call.asked.push(type);
    // Comes before the checks of the state, so the first `failures` accepts fail whatever has
    // become of the call. With 1, the second accept gets through.
    if (type === 'callAccept' && failed++ < failures) return { error: 'UNAVAILABLE' };
    if (call.state === 'ended') return { error: 'ENDED' };
    if (call.state === 'elsewhere') return { error: 'ALREADY_ACCEPTED' };
    if (type === 'callAccept') call.state = 'active';
    if (type === 'callDecline' || type === 'callHangup') call.state = 'ended';
    return { status: true, seq: 5, url: 'wss://media', token: 'x', expiresAt: null };
  };
  vi.spyOn(Messenger, 'emit').mockImplementation(async (_, payload) => {
    const { type, callId: about } = payload as { type: string; callId?: string };
    // Requests about anything but this call get a bare success and don't count as asked.
    return about === callId ? answer(type) : { status: true };
  });
  return call;
};

const pushesFor = (callId: string) => {
  const times = { createdAt: Date.now(), expiresAt: Date.now() + RING_MS };
  // The push and the event share these facts, so both describe the same ring with the same expiry.
  const about = { callId, seq: 1, chatId: CALLER, chatType: 'user', media: 'audio', ...times };
  const ring = {
    serverCallId: callId,
    caller: { id: String(CALLER) },
    metadata: { ...about, to: { userId: ME } },
  };
  return {
    ring: { messageType: 'incomingCall', incomingCall: ring },
    cancel: { messageType: 'cancelCall', cancelCall: { serverCallId: callId } },
    event: {
      ...about,
      chatType: 'user' as const,
      media: 'audio' as const,
      from: { userId: CALLER, name: null, avatar: null },
    },
  };
};

/**
 * Plays one shuffled order against a fresh store and then compares the app, the call screen and
 * the server's view. Each draw depends on the ones before it, so an added or moved draw changes
 * what the existing seeds stand for.
 */
const play = async (seed: number) => {
  const { random, oneOf } = diceOf(seed);
  const callId = `call-${seed}`;
  const call = placeCall(callId, oneOf([0, 0, 1, 4]));
  const { ring, cancel, event } = pushesFor(callId);
  const store = createStore();
  const { dispatch, getState } = store;
  callScreenUser.restart();
  let userDid = '';
  const isSignedIn = () => getState().auth.userId === ME;
  // The server's state changes in any case, but the app hears of it through the store only when
  // signed in.
  const ends = (reason: string) => {
    call.state = 'ended';
    if (isSignedIn()) dispatch(callsActions.ended({ callId, seq: 9, reason }));
  };

  const steps: Record<string, () => unknown> = {
    // Not awaited, so that later steps can come while the push is still being handled.
    push: () => void handleCallPush(ring),
    'app starts': () => void tieCalls(store),
    'sign-in is read': () => dispatch(authActions.tokenRestored({ jwt: tokenFor(ME), userId: ME })),
    // The event needs a signed-in app and a call that still rings; the push has no such condition
    // and may come after the end.
    event: () => isSignedIn() && call.state === 'ringing' && dispatch(ingestIncomingRing(event)),
  };
  const act = (doing: 'answer' | 'end') => () => {
    // With nothing ringing the user can't act, and userDid stays empty, so the checks below then
    // allow no request at all.
    if (callScreenUser.shown()?.status !== 'ringing') return;
    userDid = doing;
    callScreenUser[doing]();
  };
  const users = { answer: act('answer'), refuse: act('end'), 'look on': () => {} };
  const others = {
    'the caller gives up'() {
      ends('cancelled');
      void handleCallPush(cancel);
    },
    'the tablet answers'() {
      // Too late if the call has been answered here or has ended; then no cancelling push goes out
      // either.
      if (call.state !== 'ringing') return;
      call.state = 'elsewhere';
      const by = { userId: ME, deviceUuid: 'tablet' };
      const own = { ownUserId: ME, ownDeviceUuid: 'phone' };
      if (isSignedIn()) dispatch(callsActions.accepted({ callId, seq: 8, by, ...own }));
      void handleCallPush(cancel);
    },
    'nobody else does anything'() {},
  };
  const all: Record<string, () => unknown> = { ...steps, ...users, ...others };
  // Six steps: the four fixed ones, one thing the user does and one that somebody else does.
  const order = [...Object.keys(steps), oneOf(Object.keys(users)), oneOf(Object.keys(others))].sort(
    () => random() - 0.5,
  );
  const story = `SEED=${seed}: ${order.join(', ')}`;
  for (const step of order) {
    // In about three of ten cases the next step follows at once, before any awaited work can go
    // on.
    all[step]();
    // Nobody's pushes are held up for long.
    if (random() < 0.7) await vi.advanceTimersByTimeAsync(oneOf([0, 1, 400]));
  }
  // Outlasts the 45 s of the ring by 30 s, so the checks see what is left once it has expired.
  await vi.advanceTimersByTimeAsync(RING_MS + 30_000);

  const { current } = getState().calls;
  const isOn = call.state === 'active';
  // The app and the call screen must agree with the server: both on the call if it is active
  // there, neither otherwise.
  expect([current?.phase === 'active', callScreenUser.shown()?.status], story).toEqual(
    isOn ? [true, 'connected'] : [false, undefined],
  );
  expect(current === null || isOn || current.phase === 'ended', story).toBe(true);
  // Finished rings plus one that is still shown. None at all is fine, as the call may be over
  // before the phone hears of it.
  const rings = callScreenUser.past().length + Number(callScreenUser.shown() !== null);
  expect(rings, story).toBeLessThan(2);
  const mayAsk = { answer: ['callAccept', 'callHangup'], end: ['callDecline'], '': [] }[userDid]!;
  const asked = call.asked.filter((type) => /Accept|Decline|Hangup/.test(type));
  // Reads backwards: everything asked must be among what the user's act allows. Repeated accepts
  // pass, a decline after answering doesn't.
  expect(mayAsk, story).toEqual(expect.arrayContaining(asked));
  // Holds even after four failed accepts: the server must not be left ringing once the user has
  // acted.
  if (userDid) expect(call.state, story).not.toBe('ringing');
  await dispatch(resetCallsOnLogout());
  // Timers left from this play would otherwise fire during the next.
  vi.clearAllTimers();
};

test('in every order the phone rings once, and one thing comes of it', async () => {
  vi.useFakeTimers();
  callScreenUser.turnOn();
  await secureStorage.set('auth_jwt', tokenFor(ME));
  const seeds = process.env.SEED
    ? [Number(process.env.SEED)]
    : Array.from({ length: ORDERS }, (_, index) => index + 1);
  for (const seed of seeds) await play(seed);
});
