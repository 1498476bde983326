// @vitest-environment jsdom
import { resetData } from '@/store/rootReducer';

import { TestClient } from '../../../server/testClient';
import { signedIn } from '../../../test/signedIn';
import { callsActions } from '../slice';
import type { CallMedia } from '../types';
import { acceptCall } from './acceptCall';
import { loadActiveCalls } from './chatCalls';
import { declineCall } from './leaving';
import { resetCallsOnLogout } from './reset';
import { ingestIncomingRing } from './rings';
import { startCall } from './startCall';

/**
 * Plays both sides of a call: user 1 is the client under test, user 2 a bare connection to the
 * same server. The tests place, answer, refuse and leave calls while answers get lost or are held
 * back, then compare the client's store with the requests it sent and with what the other side
 * hears. Each test gets a new client and peer.
 */
const ME = 1;
const PEER = 2;
const GROUP = 101;

let client: Awaited<ReturnType<typeof signedIn>>;
let peer: TestClient;

beforeEach(async () => {
  client = await signedIn(ME);
  peer = new TestClient(client.server, client.server.tokenFor(PEER));
  await peer.next('start');
});
afterEach(async () => {
  // Needs both the current call in the store and the connection, so it runs before the store is
  // emptied and the client closed.
  await client.dispatch(resetCallsOnLogout());
  client.dispatch(resetData());
  peer.close();
  await client.close();
  vi.restoreAllMocks();
});

const current = () => client.state().calls.current;
/** What this client asked for; the other one's requests are in the same list. */
const placed = () =>
  client.server.received.flatMap(({ type, userId, payload }) =>
    type === 'callStart' && userId === ME
      ? [payload as { clientCallId: string; media: string }]
      : [],
  );
/**
 * One entry for each request, so a second try under the same name shows up as a repeat.
 */
const names = () => placed().map(({ clientCallId }) => clientCallId);

/** Somebody calls me, and it rings here. */
const ringHere = async (media: CallMedia = 'audio') => {
  const dial = { chatId: ME, chatType: 'user', media, clientCallId: crypto.randomUUID() };
  const { callId } = await peer.ask<{ callId: string }>('callStart', dial);
  const from = { userId: PEER, name: null, avatar: null };
  const chat = { chatType: 'user', chatId: PEER } as const;
  const times = { createdAt: 0, expiresAt: 45_000 };
  // The call exists on the server, but the ring is handed over directly instead of waiting for a
  // message. Only the 45 seconds between the two dates count, so starting from 0 does no harm.
  client.dispatch(ingestIncomingRing({ callId, seq: 1, media, from, ...chat, ...times }));
  expect(current()?.phase).toBe('incoming');
  return callId;
};

test('a call whose answer got lost is asked for by the same name, also at the next press, and the next one by another', async () => {
  const call = () => client.dispatch(startCall(PEER, 'audio'));
  const leave = () => client.dispatch(callsActions.left({ callId: current()!.callId }));
  client.loseAnswer('callStart', { once: true });
  expect(await call()).toEqual({ error: null });
  expect(current()).toMatchObject({ phase: 'outgoing', chatId: PEER, mediaMode: 'p2p' });
  leave();
  client.loseAnswer('callStart');
  expect(await call()).toEqual({ error: 'TRANSPORT' });
  expect(await call()).toEqual({ error: null });
  leave();
  await call();
  const [one, two, three] = [...new Set(names())];
  // The first press asks twice, as its first answer is lost. The second press loses both answers
  // and keeps its name, which the third press uses again and gives up once it is answered. The
  // last press therefore gets a new name: 2 + 3 + 1 requests.
  expect(names()).toEqual([one, one, two, two, two, three]);
});

test('a call that was refused before its answer got lost does not ring again', async () => {
  client.loseAnswer('callStart', { once: true });
  const placed = client.dispatch(startCall(PEER, 'audio'));
  // Before the answer the client can't know the id of its own call, so any call that ends
  // meanwhile counts. `recentEnded` is then another array than at the start, and the second try is
  // dropped.
  client.dispatch(callsActions.ended({ callId: 'this', seq: 2, reason: 'declined' }));
  expect(await placed).toEqual({ error: 'TRANSPORT' });
  expect(names()).toHaveLength(1);
});

test('whoever talks calls nobody else, and a ring gives way to an own call', async () => {
  const ring = await ringHere();
  expect(await client.dispatch(startCall(3, 'audio'))).toEqual({ error: null });
  expect((await peer.next('callEnded')).data).toMatchObject({ callId: ring, reason: 'declined' });
  // Refused without a request, since the call to 3 is going on. The next line calls 3 itself
  // again, which is no error but sends nothing either, so one name remains.
  expect(await client.dispatch(startCall(4, 'video'))).toEqual({ error: 'ENDED' });
  expect(await client.dispatch(startCall(3, 'video'))).toEqual({ error: null });
  expect(names()).toHaveLength(1);
  expect(current()).toMatchObject({ chatId: 3 });
});

test('a second press on "answer" shares the first one', async () => {
  const callId = await ringHere();
  const answers = [client.dispatch(acceptCall(callId)), client.dispatch(acceptCall(callId))];
  expect(await Promise.all(answers)).toEqual([{ error: null }, { error: null }]);
  expect(client.sent('callAccept')).toHaveLength(1);
  expect(current()?.phase).toBe('active');
});

test('an answer that the server took without a word counts at the next press', async () => {
  const callId = await ringHere();
  client.loseAnswer('callAccept');
  expect(await client.dispatch(acceptCall(callId))).toEqual({ error: 'TRANSPORT' });
  // The server has the call as answered while the client still shows a ring. The tests below start
  // from this same gap.
  expect(current()?.phase).toBe('incoming');
  expect(await client.dispatch(acceptCall(callId))).toEqual({ error: null });
  expect(current()?.phase).toBe('active');
});

test('an answer taken without a word is no call for those who refuse or log out, and one for all others', async () => {
  const { dispatch } = client;
  // Leaves the client with a ring that the server already counts as an answered call.
  const loseAnswer = async () => {
    const callId = await ringHere();
    client.loseAnswer('callAccept');
    await dispatch(acceptCall(callId));
    return callId;
  };
  await dispatch(declineCall(await loseAnswer()));
  // A ring that was merely refused would end as "declined"; "completed" shows that the answered
  // call was hung up.
  expect((await peer.next('callEnded')).data).toMatchObject({ reason: 'completed' });
  await loseAnswer();
  // The phase is still "incoming", so a decline goes out, and because of the unheard answer a
  // hangup as well.
  await dispatch(resetCallsOnLogout());
  expect((await peer.next('callEnded')).data).toMatchObject({ reason: 'completed' });
  // Nobody presses anything after this, and the call still has to become active.
  await loseAnswer();
  await vi.waitFor(() => expect(current()?.phase).toBe('active'));
});

test.each(['audio', 'video'] as const)(
  'whoever calls by %s while the other one does so by other means gets what they wanted',
  async (media) => {
    // The ring has the other medium on purpose. If it is video and the user calls by audio, the
    // call is joined with the camera off; the other way round the camera is on.
    const callId = await ringHere(media === 'audio' ? 'video' : 'audio');
    await client.dispatch(startCall(PEER, media));
    const ownMedia = { micOn: true, camOn: media === 'video' };
    expect(current()).toMatchObject({ callId, phase: 'active', ownMedia });
  },
);

test('whoever refuses while the answer is under way is in no call', async () => {
  const callId = await ringHere();
  const answer = client.dispatch(acceptCall(callId));
  // Not awaited: the refusal has to overtake the answer that is still under way.
  void client.dispatch(declineCall(callId));
  expect(await answer).toEqual({ error: 'ENDED' });
  expect(current()).toBeNull();
  expect((await peer.next('callEnded')).data).toMatchObject({ callId });
});

test('a video call that is joined without a camera shows the others', async () => {
  const group = { chatId: GROUP, chatType: 'group' } as const;
  await peer.ask('callStart', { ...group, media: 'video', clientCallId: crypto.randomUUID() });
  // Puts the mark of the video call into the store. Joining reads it there, so the call stays
  // "video" although the request asks for audio.
  await client.dispatch(loadActiveCalls([group]));
  await client.dispatch(startCall(GROUP, 'audio', 'group'));
  expect(placed()).toMatchObject([{ media: 'audio' }]);
  const startWith = { micOn: true, camOn: false };
  expect(current()).toMatchObject({ phase: 'active', media: 'video', ownMedia: startWith });
});

test('whoever logs out while a call is being placed leaves no phone ringing', async () => {
  const { faults, world } = client.server;
  faults.holdAnswers('callStart');
  void client.dispatch(startCall(PEER, 'audio'));
  const states = () => [...world.calls.values()].map(({ state }) => state);
  // The phone of the other side rings already, but the client hasn't learned the id of the call,
  // without which it can't hang up.
  await vi.waitFor(() => expect(states()).toEqual(['ringing']));
  const left = client.dispatch(resetCallsOnLogout());
  // Let go only after the logout has begun, which waits up to two seconds for this answer and then
  // hangs up the call it names.
  faults.releaseAnswers('callStart');
  await left;
  expect(states()).toEqual(['ended']);
});
