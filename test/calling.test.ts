// @vitest-environment jsdom
/** Whoever calls, answers, leaves or is sent out: all devices and the server agree on who is in the call. */
import { randomUUID } from 'node:crypto';

import { ANNA, GROUP, ILYA, startWorld, VERA } from './apps';
import { openCaller, type Caller } from './callers';
import type { LocalServer } from '../server/start';
import { TestClient } from '../server/testClient';

let server: LocalServer;
let anna: Caller;
let ilya: Caller;

beforeEach(async () => {
  server = await startWorld();
  anna = await openCaller(server, ANNA);
  ilya = await openCaller(server, ILYA);
});
afterEach(async () => {
  server.faults.clear();
  await Promise.all([anna.end(), ilya.end()]);
  await server.close();
  expect(server.complaints).toEqual([]);
});

const calls = () => [...server.world.calls.values()];
const lastCall = () => calls().at(-1)!;
/** Places a call whose answer comes only after all that `meanwhile` brings about. */
const startSlowly = async (meanwhile: () => unknown, chatType: 'user' | 'group' = 'user') => {
  server.faults.holdAnswers('callStart');
  const count = calls().length;
  const chatId = chatType === 'user' ? ILYA : GROUP.chatId;
  const placed = anna.dispatch(anna.api.startCall(chatId, 'audio', chatType));
  await vi.waitFor(() => expect(calls().length).toBe(count + 1));
  await meanwhile();
  await server.delivered();
  server.faults.releaseAnswers('callStart');
  return placed;
};

test('what happens to a call before the answer to whoever calls is not missed', async () => {
  await startSlowly(() => vi.waitFor(() => expect(ilya.current()?.phase).toBe('incoming')));
  await vi.waitFor(() => expect(anna.current()).toMatchObject({ peerRinging: true }));
  await anna.dispatch(anna.api.hangupCall(lastCall().id));

  await startSlowly(async () => {
    await vi.waitFor(() => expect(ilya.current()?.callId).toBe(lastCall().id));
    await ilya.dispatch(ilya.api.acceptCall(lastCall().id));
  });
  expect(anna.current()?.phase).toBe('active');
});

test('whoever is sent out before the answer that lets them in is out', async () => {
  await anna.dispatch(anna.api.startCall(GROUP.chatId, 'audio', 'group'));
  const { id, participants } = lastCall();
  await vi.waitFor(() => expect(ilya.current()?.callId).toBe(id));
  server.faults.holdAnswers('callStart');
  const joined = ilya.dispatch(ilya.api.startCall(GROUP.chatId, 'audio', 'group'));
  await vi.waitFor(() => expect(participants.size).toBe(2));
  expect(await anna.dispatch(anna.api.removeParticipant(id, ILYA))).toBe(true);
  await server.delivered();
  server.faults.releaseAnswers('callStart');
  expect(await joined).toEqual({ error: 'ENDED' });
  expect(ilya.current()).toBeNull();
});

test.each(['callAccept', 'callState'] as const)(
  'a late answer to "%s" takes nothing back that has changed since',
  async (type) => {
    await anna.dispatch(anna.api.startCall(GROUP.chatId, 'audio', 'group'));
    const { id, moderators, participants } = lastCall();
    moderators.add(VERA);
    await vi.waitFor(() => expect(ilya.current()?.callId).toBe(id));
    if (type === 'callState') await ilya.dispatch(ilya.api.acceptCall(id));
    server.faults.holdAnswers(type);
    const asks = { callAccept: ilya.api.acceptCall(id), callState: ilya.api.syncCallState(id) };
    server.received.length = 0;
    const answered = ilya.dispatch(asks[type] as typeof asks.callState);
    await vi.waitFor(() => expect(server.received.some((asked) => asked.type === type)).toBe(true));
    await vi.waitFor(() => expect(participants.size).toBe(2));
    await anna.dispatch(anna.api.setCallModerator(id, ILYA, true));
    await server.delivered();
    server.faults.releaseAnswers(type);
    await answered;
    await vi.waitFor(() => expect(ilya.current()?.moderatorIds).toEqual([VERA, ILYA]));
  },
);

test('a second press while a call is placed shares it, one for another chat is refused', async () => {
  server.faults.holdAnswers('callStart');
  const placed = [
    anna.dispatch(anna.api.startCall(ILYA, 'audio')),
    anna.dispatch(anna.api.startCall(ILYA, 'video')),
    anna.dispatch(anna.api.startCall(VERA, 'audio')),
  ];
  await vi.waitFor(() => expect(calls().length).toBeGreaterThan(0));
  await server.delivered();
  server.faults.releaseAnswers('callStart');
  expect(await Promise.all(placed)).toEqual([{ error: null }, { error: null }, { error: 'ENDED' }]);
  expect(calls()).toMatchObject([{ id: anna.current()?.callId, state: 'ringing' }]);
});

test('a ring that is answered while another call is placed takes its place', async () => {
  const vera = new TestClient(server, server.tokenFor(VERA));
  await vera.next('start');
  const dial = { chatId: ANNA, chatType: 'user', media: 'audio', clientCallId: randomUUID() };
  const { callId } = await vera.ask<{ callId: string }>('callStart', dial);
  await vi.waitFor(() => expect(anna.current()?.callId).toBe(callId));
  let answered;
  expect(
    await startSlowly(() => {
      answered = anna.dispatch(anna.api.acceptCall(callId));
    }),
  ).toEqual({ error: 'ENDED' });
  expect(await answered).toEqual({ error: null });
  expect(calls().map(({ state }) => state)).toEqual(['active', 'ended']);
  vera.close();
});
