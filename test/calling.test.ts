// @vitest-environment jsdom
/** Whoever calls, answers, leaves or is sent out: all devices and the server agree on who is in the call. */
import { randomUUID } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';

import { ANNA, dice, type Dice, GROUP, ILYA, startWorld, VERA } from './apps';
import { letTimeFly, openCaller, type Caller } from './callers';
import type { LocalServer } from '../server/start';
import { TestClient } from '../server/testClient';

let server: LocalServer;
let anna: Caller;
let ilya: Caller;

// The server has to run before an app can open. Each test gets a world and two apps of its own, so
// calls counted in one test never come from another.
beforeEach(async () => {
  server = await startWorld();
  anna = await openCaller(server, ANNA);
  ilya = await openCaller(server, ILYA);
});
// Real timers and the real clock come back first, so that logging out runs at normal pace. Faults
// go before `end`, which itself makes requests. The server closes after its clients, and its
// complaints are read last, so that those of the closing count too.
afterEach(async () => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  server.faults.clear();
  await Promise.all([anna.end(), ilya.end()]);
  await server.close();
  expect(server.complaints).toEqual([]);
});

const calls = () => [...server.world.calls.values()];
/**
 * A Map keeps the order of insertion, so the last value is the newest call, ended ones included.
 * Without any call this gives undefined, and reading its `id` inside `waitFor` merely leads to
 * another try.
 */
const lastCall = () => calls().at(-1)!;
/**
 * One entry per device in a media room, over all open rooms: a user with two devices in rooms
 * would appear twice. It tells who has a line, which may lag behind the call's participants.
 */
const inRoom = () =>
  [...server.rooms.open.values()].flatMap(({ peers }) =>
    [...peers.values()].map(({ userId }) => userId),
  );
/**
 * Resolves once the media lines stand too, not just the call. The others answer one after another.
 * With `callGroup(ilya)` it waits for 1 + 1 = 2 lines, counted over all rooms, so no other call
 * may have a room open.
 */
const callGroup = async (...others: Caller[]) => {
  await anna.dispatch(anna.api.startCall(GROUP.chatId, 'audio', 'group'));
  for (const other of others) {
    await vi.waitFor(() => expect(other.current()?.phase).toBe('incoming'));
    await other.dispatch(other.api.acceptCall(lastCall().id));
  }
  await vi.waitFor(() => expect(inRoom().length).toBe(1 + others.length));
};

/** Places a call whose answer comes only after all that `meanwhile` brings about. */
const startSlowly = async (meanwhile: () => unknown, chatType: 'user' | 'group' = 'user') => {
  // Held before the call is placed, or the answer could slip through before `meanwhile` begins.
  server.faults.holdAnswers('callStart');
  // Ended calls stay in the server's list, so a new one shows only as growth: in the first test
  // the second round begins with a count of 1 and waits for 2.
  const count = calls().length;
  const chatId = chatType === 'user' ? ILYA : GROUP.chatId;
  const placed = anna.dispatch(anna.api.startCall(chatId, 'audio', chatType));
  await vi.waitFor(() => expect(calls().length).toBe(count + 1));
  await meanwhile();
  // What `meanwhile` set off has to reach the devices ahead of the answer; released sooner, the
  // answer could win the race that this is meant to lose.
  await server.delivered();
  server.faults.releaseAnswers('callStart');
  return placed;
};

test('what happens to a call before the answer to whoever calls is not missed', async () => {
  await startSlowly(() => vi.waitFor(() => expect(ilya.current()?.phase).toBe('incoming')));
  // The ringing was reported before Anna had the answer that names her call, so the news must have
  // been kept for it.
  await vi.waitFor(() => expect(anna.current()).toMatchObject({ peerRinging: true }));
  await anna.dispatch(anna.api.hangupCall(lastCall().id));
  // Ilya must be free again before the second round, in which he accepts instead of just ringing.
  await vi.waitFor(() => expect(ilya.current()).toBeNull());

  await startSlowly(async () => {
    await vi.waitFor(() => expect(ilya.current()?.callId).toBe(lastCall().id));
    await ilya.dispatch(ilya.api.acceptCall(lastCall().id));
  });
  // No waiting here: by the time the start resolves, the acceptance that came before its answer
  // must already be counted in.
  expect(anna.current()?.phase).toBe('active');
});

test('whoever is sent out before the answer that lets them in is out', async () => {
  await anna.dispatch(anna.api.startCall(GROUP.chatId, 'audio', 'group'));
  const { id, participants } = lastCall();
  await vi.waitFor(() => expect(ilya.current()?.callId).toBe(id));
  // Held only now, because Anna's own start above waits for an answer of the same type.
  server.faults.holdAnswers('callStart');
  const joined = ilya.dispatch(ilya.api.startCall(GROUP.chatId, 'audio', 'group'));
  // Starting a call in a chat that has one joins it. The server has let Ilya in at this point, and
  // he doesn't know it yet.
  await vi.waitFor(() => expect(participants.size).toBe(2));
  expect((await anna.dispatch(anna.api.removeParticipant(id, ILYA))).ok).toBe(true);
  await server.delivered();
  server.faults.releaseAnswers('callStart');
  // The answer itself says that he is in, but the removal came first, so his start has to report
  // the end and leave no call behind.
  expect(await joined).toEqual({ error: 'ENDED' });
  expect(ilya.current()).toBeNull();
});

test.each(['callAccept', 'callState'] as const)(
  'a late answer to "%s" takes nothing back that has changed since',
  async (type) => {
    await anna.dispatch(anna.api.startCall(GROUP.chatId, 'audio', 'group'));
    const { id, moderators, participants } = lastCall();
    // Written straight into the server's record. With Vera there, the list that the held answer
    // carries differs from an empty one, and the final order can be checked.
    moderators.add(VERA);
    await vi.waitFor(() => expect(ilya.current()?.callId).toBe(id));
    // To ask for the state of a call as one of its members, Ilya has to be in it already; with
    // "callAccept" the held request is what lets him in.
    if (type === 'callState') await ilya.dispatch(ilya.api.acceptCall(id));
    server.faults.holdAnswers(type);
    const asks = { callAccept: ilya.api.acceptCall(id), callState: ilya.api.syncCallState(id) };
    // Accepting may have asked for the state before. Emptied in place, the list can show only the
    // request that is sent next.
    server.received.length = 0;
    const answered = ilya.dispatch(asks[type] as typeof asks.callState);
    await vi.waitFor(() => expect(server.received.some((asked) => asked.type === type)).toBe(true));
    await vi.waitFor(() => expect(participants.size).toBe(2));
    await anna.dispatch(anna.api.setCallModerator(id, ILYA, true));
    await server.delivered();
    server.faults.releaseAnswers(type);
    await answered;
    // The held answer dates from before Ilya became a moderator. Taken at face value it would cut
    // the list back to Vera alone.
    await vi.waitFor(() => expect(ilya.current()?.moderatorIds).toEqual([VERA, ILYA]));
  },
);

test('a second press while a call is placed shares it, one for another chat is refused', async () => {
  server.faults.holdAnswers('callStart');
  // Nothing is awaited between the three, so the second and third meet a start still under way.
  // The second asks for video and still shares the first one's result.
  const placed = [
    anna.dispatch(anna.api.startCall(ILYA, 'audio')),
    anna.dispatch(anna.api.startCall(ILYA, 'video')),
    anna.dispatch(anna.api.startCall(VERA, 'audio')),
  ];
  await vi.waitFor(() => expect(calls().length).toBeGreaterThan(0));
  await server.delivered();
  server.faults.releaseAnswers('callStart');
  expect(await Promise.all(placed)).toEqual([{ error: null }, { error: null }, { error: 'ENDED' }]);
  // Matching an array also compares its length, so this proves that three presses made one call.
  expect(calls()).toMatchObject([{ id: anna.current()?.callId, state: 'ringing' }]);
});

test('a ring that is answered while another call is placed takes its place', async () => {
  // Vera is a bare connection instead of a whole app, so she does just what is asked of her here.
  const vera = new TestClient(server, server.tokenFor(VERA));
  await vera.next('start');
  const dial = { chatId: ANNA, chatType: 'user', media: 'audio', clientCallId: randomUUID() };
  const { callId } = await vera.ask<{ callId: string }>('callStart', dial);
  await vi.waitFor(() => expect(anna.current()?.callId).toBe(callId));
  const placed = await startSlowly(async () => {
    expect(await anna.dispatch(anna.api.acceptCall(callId))).toEqual({ error: null });
    // What is asked for once more over the next connection would end the talk.
    server.faults.cut(ANNA);
    // First the loss has to be noticed: waiting for "connected" alone would pass at once on the
    // old status.
    await vi.waitFor(() => expect(anna.state().connection.status).not.toBe('connected'));
    await vi.waitFor(() => expect(anna.state().connection.status).toBe('connected'));
  });
  expect(placed.error).not.toBeNull();
  // Vera dialled as well, hence the check of the user. One dial from Anna means that the
  // reconnection didn't repeat it.
  const dials = server.received.filter(
    ({ type, userId }) => type === 'callStart' && userId === ANNA,
  );
  expect(dials).toHaveLength(1);
  // In order of creation: Vera's call, which Anna answered, then Anna's own, which gave way.
  expect(calls().map(({ state }) => state)).toEqual(['active', 'ended']);
  expect(anna.current()).toMatchObject({ callId, phase: 'active' });
  vera.close();
});

test('whoever is sent out while their line is broken is out', async () => {
  await callGroup(ilya);
  const { id } = lastCall();
  ilya.sleep();
  expect((await anna.dispatch(anna.api.removeParticipant(id, ILYA))).ok).toBe(true);
  // The server has closed Ilya's line while his app, deaf to the news, still believes itself in
  // the call.
  await vi.waitFor(() => expect(inRoom()).toEqual([ANNA]));
  ilya.wake();
  await vi.waitFor(() => expect(ilya.current()).toBeNull());
  // Looked at again after waking, as coming back could have led him into the room once more.
  await vi.waitFor(() => expect(inRoom()).toEqual([ANNA]));
});

test('a group lets a device in again that was taken for lost, and nobody else is called', async () => {
  await callGroup(ilya);
  const call = lastCall();
  ilya.sleep();
  // A server that forgets whoever falls silent.
  call.participants.delete(ILYA);
  ilya.wake();
  await vi.waitFor(() => expect(call.participants.has(ILYA)).toBe(true));
  expect(ilya.current()).toMatchObject({ callId: call.id, phase: 'active' });
  // Coming back through a new start would have shown as a second call.
  expect(calls()).toHaveLength(1);
});

test('a call that lacks the media server goes over it as soon as that is back', async () => {
  letTimeFly();
  server.faults.calls.refusesMedia = true;
  await anna.dispatch(anna.api.startCall(ILYA, 'audio'));
  await vi.waitFor(() => expect(ilya.current()?.phase).toBe('incoming'));
  await ilya.dispatch(ilya.api.acceptCall(lastCall().id));
  const asked = () => server.received.filter(({ type }) => type === 'callState').length;
  // Counted over both devices together: they keep asking for the state while the media server is
  // refused, and the checks below show that all these answers brought no grant.
  await vi.waitFor(() => expect(asked()).toBeGreaterThan(7));
  expect([anna, ilya].map((caller) => caller.current()?.grant)).toEqual([null, null]);
  server.faults.clear();
  await vi.waitFor(() => expect(inRoom().sort()).toEqual([ANNA, ILYA]));
});

test('whoever joins a running call rings nobody, offline or when it has just ended', async () => {
  const { api, current, dispatch, state } = ilya;
  const open = () => dispatch(api.callsActions.joinPreviewOpened({ ...GROUP, media: 'audio' }));
  await anna.dispatch(anna.api.startCall(GROUP.chatId, 'audio', 'group'));
  const { id: callId } = lastCall();
  await vi.waitFor(() => expect(current()?.callId).toBe(callId));
  // Declining frees Ilya's device while Anna's call goes on, so that he can join it later from the
  // preview.
  await dispatch(api.declineCall(callId));
  open();
  ilya.Messenger.disconnect();
  await dispatch(api.joinPreviewedCall());
  // Offline, the join must not use up the preview, since the same one is joined after
  // reconnecting.
  expect(state().calls.joinPreview).not.toBeNull();
  ilya.wake();
  await vi.waitFor(() => expect(state().connection.status).toBe('connected'));
  await dispatch(api.joinPreviewedCall());
  expect(current()).toMatchObject({ callId, phase: 'active' });

  // Both leave at once without waiting for each other; what counts is that the server ends the
  // call.
  for (const caller of [anna, ilya]) void caller.dispatch(caller.api.hangupCall(callId));
  await vi.waitFor(() => expect(calls()).toMatchObject([{ state: 'ended' }]));
  await server.delivered();
  open();
  await dispatch(api.joinPreviewedCall());
  expect(calls()).toHaveLength(1);

  // It ends while the answer is on its way.
  const running = { ...GROUP, callId, media: 'audio', participants: [ANNA], createdAt: 0 };
  // The list still names the call that has ended, so Ilya's app goes on to join something that is
  // no longer there.
  server.faults.answerNext('getActiveCalls', { calls: [running] });
  open();
  await dispatch(api.joinPreviewedCall());
  expect(current()).toBeNull();
  // That join did create a second call on the server. It has to be ended again instead of ringing
  // the group.
  await vi.waitFor(() => expect(calls()).toMatchObject([{ state: 'ended' }, { state: 'ended' }]));
});

test('a leave that the server has not taken yet waits for a start that may lead back', async () => {
  await callGroup(ilya);
  const { id } = lastCall();
  letTimeFly();
  // The leave is turned down once, which leaves it to be tried again later.
  server.faults.answerNext('callHangup', { error: 'UNAVAILABLE' });
  await ilya.dispatch(ilya.api.hangupCall(id));
  server.faults.holdAnswers('callStart');
  const placed = ilya.dispatch(ilya.api.startCall(GROUP.chatId, 'audio', 'group'));
  // Longer than until the next try.
  await sleep(300);
  server.faults.releaseAnswers('callStart');
  expect(await placed).toEqual({ error: null });
  await server.delivered();
  // Just the first, refused one. A repeated leave would have thrown Ilya out of the call that his
  // new start had led him back to.
  expect(server.received.filter(({ type }) => type === 'callHangup')).toHaveLength(1);
});

/** What a user may do next, with a call or without one. */
const act = ({ api, current, dispatch, userId }: Caller, { oneOf, random }: Dice) => {
  // Without a call the phase counts as "ended", so the phase can pick the list of choices
  // directly.
  const { callId, phase } = current() ?? { callId: '', phase: 'ended' };
  const other = oneOf([ANNA, ILYA, VERA].filter((id) => id !== userId));
  // Entries are repeated to weigh the draw: a free device turns to the group two times in three,
  // and one in an active call does nothing two times in five.
  const choices = {
    ended: [
      () => api.startCall(GROUP.chatId, 'audio', 'group'),
      () => api.startCall(GROUP.chatId, 'audio', 'group'),
      () => api.startCall(other, 'audio'),
    ],
    incoming: [
      () => api.acceptCall(callId),
      () => api.acceptCall(callId),
      () => api.declineCall(callId),
    ],
    outgoing: [() => api.hangupCall(callId), () => undefined, () => undefined],
    active: [
      () => api.hangupCall(callId),
      () => api.removeParticipant(callId, other),
      () => api.setCallModerator(callId, other, random() < 0.5),
      () => undefined,
      () => undefined,
    ],
  };
  const thunk = oneOf<() => unknown>(choices[phase])();
  // Not awaited, so that acts overlap with each other and with the faults. An act may well be
  // refused; only the final agreement matters.
  if (thunk) void dispatch(thunk as never);
};

/** The call that a device shows, and whether it is in its room. */
const seenBy = ({ current }: Caller) => {
  // A call that merely rings counts as none, since its device is not yet a participant.
  const { callId, phase } = current() ?? {};
  const isIn = phase === 'outgoing' || phase === 'active';
  return isIn ? { callId, isAnswered: phase === 'active' } : null;
};
/**
 * The device's id has to match too: when Anna takes part with one device, her other one must count
 * as outside.
 */
const knownOf = ({ userId, uuid }: Caller) => {
  const call = calls().find(({ participants }) => participants.get(userId)?.uuid === uuid);
  return call ? { callId: call.id, isAnswered: call.state === 'active' } : null;
};
const roomsOf = ({ userId, uuid }: Caller) =>
  [...server.rooms.open].flatMap(([callId, { peers }]) =>
    peers.has(`${userId}:${uuid}`) ? [callId] : [],
  );

const HELD = ['callStart', 'callAccept', 'callState', 'callHangup'];

const agree = (callers: Caller[]) =>
  vi.waitFor(() => {
    // `waitFor` runs the whole loop anew after a failure, so all devices have to agree in one and
    // the same pass.
    for (const caller of callers) {
      const known = knownOf(caller);
      expect(seenBy(caller)).toEqual(known);
      // Media belongs to answered calls alone: a device that is still dialling has to be in no
      // room, and so has one without a call.
      expect(roomsOf(caller)).toEqual(known?.isAnswered ? [known.callId] : []);
    }
  });

test('whatever befalls them, in the end all devices and the server agree on who is in the call', async () => {
  // All draws come from one seeded source, so adding or moving a draw changes the course of
  // everything after it.
  const luck = dice({ seed: 2, steps: 100 });
  const { oneOf, random, steps } = luck;
  const more = [await openCaller(server, ANNA), await openCaller(server, VERA)];
  const all = [anna, ilya, ...more];
  const asleep = new Set<Caller>();
  letTimeFly();
  for (let step = 1; step <= steps; step++) {
    const caller = oneOf(all);
    // Sleepers wake with a chance of 0.3 per draw, others fall asleep with 0.15. A sleeper that
    // isn't woken does nothing in that step.
    if (random() < (asleep.has(caller) ? 0.3 : 0.15)) {
      // `delete` tells whether the device was asleep and strikes it off in the same go.
      if (asleep.delete(caller)) caller.wake();
      else {
        asleep.add(caller);
        caller.sleep();
      }
    } else if (!asleep.has(caller)) act(caller, luck);
    if (random() < 0.03) server.faults.cut(oneOf([ANNA, ILYA, VERA]));
    if (random() < 0.2) server.faults.holdAnswers(oneOf(HELD));
    if (random() < 0.3) server.faults.releaseAnswers(oneOf(HELD));
    // At steps 25 and 75 of 100, between two checks, so the devices have time to recover.
    if (step % 50 === 25) server.faults.calls.restartMediaServer(30_000);
    // Up to 40 real milliseconds, which the app takes for 800.
    await sleep(random() * 40);
    // The check comes at every 20th step. Before it the faults are lifted and all sleepers woken,
    // since devices cut off from the news could not agree.
    if (step % 20) continue;
    server.faults.clear();
    for (const sleeper of asleep) sleeper.wake();
    asleep.clear();
    await agree(all);
  }
  // The shared cleanup knows Anna's and Ilya's first apps alone, so the two extra ones end here.
  await Promise.all(more.map((caller) => caller.end()));
});
