// @vitest-environment jsdom
import { randomUUID } from 'node:crypto';

import { Messenger } from '@/lib/messenger';
import { resetData } from '@/store/rootReducer';
import { endSession } from '@/store/sameSession';

import { declineCall, hangupCall, removedFromCall, resendLeaves } from './leaving';
import { resetCallsOnLogout } from './reset';
import { ingestIncomingRing } from './rings';
import { TestClient } from '../../../server/testClient';
import { onTheClock, passSeconds } from '../../../test/onTheClock';
import { signedIn } from '../../../test/signedIn';
import { callsActions } from '../slice';

const ME = 1;
const PEER = 2;

let client: Awaited<ReturnType<typeof signedIn>>;
let peer: TestClient;

beforeAll(async () => {
  client = await signedIn(ME);
  peer = new TestClient(client.server, client.server.tokenFor(PEER));
  // The peer must be connected before a test lets it call.
  await peer.next('start');
});
beforeEach(() => void client.dispatch(resetData()));
// Mocks and the fake clock go first, or the logout would run on a clock that nobody moves. The
// data are reset before it, so that no current call is left for it to leave.
afterEach(async () => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  client.dispatch(resetData());
  await client.dispatch(resetCallsOnLogout());
});
afterAll(async () => {
  peer.close();
  await client.close();
});

const ring = async () => {
  // Each side names a direct chat after the other: the peer dials ME, while the ring below carries
  // PEER as its chat.
  const dial = { chatId: ME, chatType: 'user', media: 'audio', clientCallId: randomUUID() };
  const { callId } = await peer.ask<{ callId: string }>('callStart', dial);
  // A function, so that a test can let the same ring arrive twice.
  return { callId, rings: () => client.dispatch(ingestIncomingRing(incoming(callId))) };
};
const incoming = (callId: string) => ({
  callId,
  seq: 1,
  chatType: 'user' as const,
  chatId: PEER,
  media: 'audio' as const,
  from: { userId: PEER, name: null, avatar: null },
  createdAt: 0,
  expiresAt: 45_000,
});
/**
 * Puts the user in a call through the store alone, without a request to the server.
 */
const join = (callId: string) =>
  client.dispatch(
    callsActions.outgoingStarted({ ...incoming(callId), alreadyActive: true, grant: null }),
  );
const current = () => client.state().calls.current;

test('a refused ring goes at once and for good, and the caller hears of it', async () => {
  const { callId, rings } = await ring();
  expect(rings()).toBe(true);
  const answered = client.dispatch(declineCall(callId));
  // Checked before the reply is awaited: leaveCall clears the call before its first wait.
  expect(current()).toBeNull();
  expect(rings()).toBe(false);
  await answered;
  expect((await peer.next('callEnded')).data).toMatchObject({ callId, reason: 'declined' });
});

test('a user taken out of a call tells nobody', () => {
  const emit = vi.spyOn(Messenger, 'emit');
  join('a');
  // Another call's id must leave the current one alone.
  client.dispatch(removedFromCall('b'));
  expect(current()?.callId).toBe('a');
  client.dispatch(removedFromCall('a'));
  expect(current()).toBeNull();
  // A ring that arrives late for the call must not bring it back.
  expect(client.dispatch(ingestIncomingRing(incoming('a')))).toBe(false);
  expect(emit).not.toHaveBeenCalled();
});

const offline = () => {
  throw new Error('operation has timed out');
};
const unavailable = () => ({ error: 'UNAVAILABLE' });

// Both count as not applied: the first is a reply with the code UNAVAILABLE, the second no reply
// at all.
test.each([
  ['has not applied', unavailable],
  ['has not answered', offline],
])('a leave that the server %s is repeated, then waits for a connection', async (_, answer) => {
  const sent = onTheClock(answer);
  void client.dispatch(hangupCall('a'));
  await passSeconds(1);
  // It fails at second 1, when the timer for the first leave is already set, so both go out again
  // at second 2 and not at 3.
  void client.dispatch(declineCall('b'));
  await passSeconds(600);
  const hangups = sent.filter((line) => line.startsWith('callHangup a'));
  // The delays of 2, 5, 15, 30 and 60 seconds add up: 0, 2, 7, 22, 52, 112. Then the retries are
  // used up, and the rest of the 600 seconds stays silent.
  expect(hangups.map((line) => line.split(' ')[2])).toEqual(['0', '2', '7', '22', '52', '112']);
  expect(sent).toContain('callDecline b 2');

  sent.length = 0;
  client.dispatch(resendLeaves());
  await passSeconds(600);
  // Each goes once more, oldest first, at second 601. They fail again, but the count of retries is
  // still spent, so no timer follows.
  expect(sent).toEqual(['callHangup a 601', 'callDecline b 601']);
});

test.each([
  ['applied', {}],
  ['refused', { error: 'NOT_FOUND' }],
])('a leave that was %s is not repeated, and the next one starts afresh', async (_, reply) => {
  let answer: () => unknown = unavailable;
  const sent = onTheClock(() => answer());
  void client.dispatch(hangupCall('a'));
  await passSeconds(3);
  // The retry at second 2 has failed by now; the one at second 7 is the first to get this reply.
  answer = () => reply;
  await passSeconds(60);
  expect(sent).toEqual(['callHangup a 0', 'callHangup a 2', 'callHangup a 7']);
  answer = unavailable;
  void client.dispatch(hangupCall('b'));
  await passSeconds(2);
  // The second leave starts at 3 + 60 = 63 and is repeated 2 seconds later. Had the count of
  // retries not gone back to zero, the third delay would apply and the repeat would come at 78.
  expect(sent.slice(3)).toEqual(['callHangup b 63', 'callHangup b 65']);
});

test('a leave that fails after the user has come back does not end the call', async () => {
  const sent = onTheClock(unavailable);
  const left = client.dispatch(hangupCall('a'));
  // The user is back before the reply is handled, so leaveCall finds the call current and queues
  // nothing.
  join('a');
  await left;
  await passSeconds(60);
  expect(sent).toHaveLength(1);
  expect(current()?.callId).toBe('a');
});

test('the next user sends no leave of the last one', async () => {
  const sent = onTheClock(unavailable);
  // Three ways for a leave to be pending: this one already waits for its retry at the logout, the
  // next still waits for its reply, and the last loses its session while under way.
  await client.dispatch(hangupCall('queued'));
  const late = client.dispatch(hangupCall('answered late'));
  await client.dispatch(resetCallsOnLogout());
  await late;
  const cutOff = client.dispatch(hangupCall('cut off'));
  endSession();
  await cutOff;
  client.dispatch(resendLeaves());
  await passSeconds(300);
  // One request for each leave, and no repeat even when asked for.
  expect(sent).toHaveLength(3);
});

const callFrom = (phase: string) => {
  if (phase === 'ring') client.dispatch(ingestIncomingRing(incoming('a')));
  else join('a');
  if (phase === 'ended') client.dispatch(callsActions.ended({ callId: 'a', seq: 9, reason: '' }));
};

test.each([
  ['ring', ['callDecline']],
  ['call', ['callHangup']],
  ['ended', []],
])(
  'before a logout, a call in the phase "%s" sends %j, without waiting long',
  async (phase, types) => {
    callFrom(phase);
    const emit = vi.spyOn(Messenger, 'emit');
    await client.dispatch(resetCallsOnLogout());
    // The first argument of emit is left out; the 2000 is the time limit in milliseconds, which
    // keeps a logout from hanging on a silent server.
    expect(emit.mock.calls.map(([, payload, timeoutMs]) => [payload, timeoutMs])).toEqual(
      types.map((type) => [{ type, callId: 'a' }, 2000]),
    );
  },
);
