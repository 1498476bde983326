// @vitest-environment jsdom
import { resetData } from '@/store/rootReducer';

import { cancelCallTimers } from './callTimer';
import { resyncCallsOnReconnect } from './resync';
import { callsActions } from '../slice';
import { armTokenRefresh, scheduleMediaRetry, syncCallState } from './stateSync';
import { onTheClock, passSeconds } from '../../../test/onTheClock';
import { signedIn } from '../../../test/signedIn';

/**
 * Checks what an answer about the state of a call does to the store, and which requests follow
 * from it in time: retries for media, renewals of the grant and heartbeats. Most tests run on a
 * faked clock, where `onTheClock` supplies the replies and records each request as a line of type,
 * call and second. One client is shared, so the store is emptied before each test and the timers
 * are stopped after it.
 */
const ME = 1;
const PEER = 2;

let client: Awaited<ReturnType<typeof signedIn>>;

beforeAll(async () => {
  client = await signedIn(ME);
});
beforeEach(() => void client.dispatch(resetData()));
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  cancelCallTimers();
});
afterAll(() => client.close());

const call = { callId: 'a', seq: 1, media: 'audio', chatType: 'user', chatId: PEER } as const;
/**
 * Has no end by default, so no renewal turns up among the recorded requests.
 */
const grant = (expiresAt: number | null = null) => ({ url: 'wss://media', token: 't', expiresAt });

const ring = () => {
  const from = { userId: PEER, name: null, avatar: null };
  client.dispatch(callsActions.incoming({ ...call, from, ringExpiresAt: Date.now() + 45_000 }));
};
/**
 * An outgoing call without a grant, which is what the retries for media are for.
 */
const dial = (callId = 'a', alreadyActive = false) =>
  client.dispatch(callsActions.outgoingStarted({ ...call, callId, alreadyActive, grant: null }));
const dialed = () => dial();

/**
 * An answer that says the call is on but brings no media: address and token are null. Spreading
 * `grant()` after it fills them in.
 */
const snapshot = (more: object = {}) => ({
  call: {
    callId: 'a',
    state: 'active',
    seq: 5,
    members: [PEER, ME],
    callerId: PEER,
    moderatorIds: [],
    spotlightUserId: null,
    ...more,
  },
  ...{ url: null, token: null, expiresAt: null, mediaMode: 'sfu' },
});

// The last column is what `syncCallState` returns: true when nothing is left to ask for, because a
// grant came or the call is over. On false the caller has to look further, as `resyncCall` does
// with its retry. An unknown ring vanishes, while an unknown outgoing call stays as "ended".
test.each<[string, () => void, object, string | undefined, boolean]>([
  ['a grant answers a ring', ring, { ...snapshot(), ...grant() }, 'active', true],
  ['a ring goes on', ring, snapshot({ state: 'ringing' }), 'incoming', false],
  ['the other side has answered', dialed, snapshot(), 'active', false],
  ['a grant without an address is none', dialed, { ...snapshot(), token: 't' }, 'active', false],
  ['it is over', dialed, { call: { callId: 'a', seq: 5, state: 'ended' } }, 'ended', true],
  ['it is unknown', dialed, { error: 'NOT_FOUND' }, 'ended', true],
  ['a ring is unknown', ring, { error: 'NOT_FOUND' }, undefined, true],
  ['the server can not tell', dialed, { error: 'UNAVAILABLE' }, 'outgoing', false],
  ['the answer makes no sense', dialed, { call: { callId: 'a', state: 7 } }, 'outgoing', false],
])('the state of a call: %s', async (_, begin, reply, phase, isSettled) => {
  begin();
  client.server.faults.answerNext('callState', reply);
  expect(await client.dispatch(syncCallState('a'))).toBe(isSettled);
  expect(client.state().calls.current?.phase).toBe(phase);
});

const refuse = () => ({ error: 'UNAVAILABLE' });

test('a call without media goes on asking, ever more rarely', async () => {
  const sent = onTheClock(refuse);
  dial();
  client.dispatch(scheduleMediaRetry('a', 0));
  await passSeconds(90);
  // The pauses are 2, 4, 8 and 16 seconds, then 30 each time: they double up to a limit.
  expect(sent).toEqual([2, 6, 14, 30, 60, 90].map((second) => `callState a ${second}`));
});

test('the first grant ends the wait for media', async () => {
  const replies = [refuse(), { ...snapshot(), ...grant() }];
  const sent = onTheClock(() => replies.shift());
  dial();
  // The second round asks for a retry although the grant came at second 6. It must send nothing,
  // or a line for second 12 would follow.
  for (let times = 0; times < 2; times++) {
    client.dispatch(scheduleMediaRetry('a', 0));
    await passSeconds(10);
  }
  expect(sent).toEqual(['callState a 2', 'callState a 6', 'callHeartbeat a 6']);
});

// The reconnect asks at once, and the retries follow at their usual pace. A ring is asked about
// just once, since it has no media to wait for until it is answered.
test.each([
  ['a call without media asks again', dialed, [0, 2, 6, 14, 30]],
  ['a ring does not', ring, [0]],
])('after a reconnect, %s', async (_, begin, seconds) => {
  const sent = onTheClock(refuse);
  begin();
  client.dispatch(resyncCallsOnReconnect());
  await passSeconds(30);
  expect(sent).toEqual(seconds.map((second) => `callState a ${second}`));
});

// Renewal comes 60 seconds before the end, 600 - 60 = 540, but not sooner than after 5 seconds,
// which covers grants that end soon or have ended.
test.each([
  ['in ten minutes', 600, [540]],
  ['in half a minute', 30, [5]],
  ['already', -30, [5]],
  // Too long for a timer.
  ['in a month', 30 * 24 * 3600, []],
])('a grant that ends %s is renewed in time', async (_, life, seconds) => {
  // "ringing" keeps heartbeats out of the list, and the new grant has no end, so one renewal is
  // all there is.
  const sent = onTheClock(() => ({ ...snapshot({ state: 'ringing' }), ...grant() }));
  dial();
  client.dispatch(armTokenRefresh('a', grant(Date.now() + life * 1000)));
  await passSeconds(3600);
  expect(sent).toEqual(seconds.map((second) => `callState a ${second}`));
});

test('a late answer about the last call takes no timer from the present one', async () => {
  // `lasting` is read only when a request is answered, by which time the line below has set it.
  const sent = onTheClock(() => ({ ...snapshot(), ...lasting }));
  // Only now does the clock stand still.
  const lasting = grant(Date.now() + 600_000);
  dial('b');
  client.dispatch(armTokenRefresh('b', lasting));
  // The answer brings a grant for "a", which is not the present call. If it armed a renewal, the
  // one for "b" at second 540 could be lost.
  await client.dispatch(syncCallState('a'));
  await passSeconds(541);
  expect(sent).toEqual(['callState a 0', 'callState b 540']);
});

test('a call tells that it is still there from the moment it is answered until it ends', async () => {
  const sent = onTheClock(snapshot);
  dial();
  await client.dispatch(syncCallState('a'));
  // A second answer must neither start a second row of beats nor shift the first, so they stay 25
  // seconds apart.
  await client.dispatch(syncCallState('a'));
  await passSeconds(60);
  const beats = [0, 25, 50].map((second) => `callHeartbeat a ${second}`);
  expect(sent.filter((line) => line.startsWith('callHeartbeat'))).toEqual(beats);
  // Emptied in place, because the recorder goes on writing to this same array.
  sent.length = 0;
  client.dispatch(callsActions.ended({ callId: 'a', seq: 9, reason: 'completed' }));
  // Long enough for the beats at 75 and 100 seconds, had they not been stopped.
  await passSeconds(60);
  expect(sent).toEqual([]);
});
