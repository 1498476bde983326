// @vitest-environment jsdom
import { randomUUID } from 'node:crypto';

import { chatsActions } from '@/chats/slice';
import type { TimelineItem } from '@/chats/types';
import { endSession } from '@/store/sameSession';

import { loadActiveCalls } from './chatCalls';
import { hangupCall } from './leaving';
import { resetCallsOnLogout } from './reset';
import { resyncCallsOnReconnect } from './resync';
import { TestClient } from '../../../server/testClient';
import { signedIn } from '../../../test/signedIn';
import { callsActions } from '../slice';
import { syncCallState } from './stateSync';
import type { ActiveChatCall } from '../types';

/**
 * Checks how the calls in the store catch up with the server after a reconnect, and what refused
 * or late answers do to them. One signed-in client serves all tests, so its store carries over
 * from one to the next: the test of refusals needs marks that earlier tests left in
 * `activeByChat`. Some answers are the test server's own, others are set beforehand or held back
 * through `server.faults`.
 */
const ME = 1;

let client: Awaited<ReturnType<typeof signedIn>>;
beforeAll(async () => {
  client = await signedIn(ME);
});
afterAll(async () => {
  // Comes before the close: it stops the call timers, and telling the server of a call still going
  // takes a connection.
  await client.dispatch(resetCallsOnLogout());
  await client.close();
});

const GROUP = 101;

/**
 * Puts a call into the store alone. No request goes out, so the server doesn't know these ids, and
 * without a grant the call has no media yet.
 */
const join = (callId: string) => {
  const call = { callId, seq: 1, media: 'audio', chatType: 'user', chatId: 2 } as const;
  client.dispatch(callsActions.outgoingStarted({ ...call, alreadyActive: true, grant: null }));
};

test('after a reconnect the marks of the newest chats are right, and missing people known', async () => {
  const { dispatch, sent, server, state } = client;
  const max = new TestClient(server, server.tokenFor(2));
  const dial = { chatId: GROUP, chatType: 'group', media: 'video', clientCallId: randomUUID() };
  const { callId } = await max.ask<{ callId: string }>('callStart', dial);
  max.close();

  // The store has no chats yet, so there is nothing to ask about.
  dispatch(resyncCallsOnReconnect());
  expect(sent('getActiveCalls')).toEqual([]);
  // Users 1000 to 1119 get the orders 0 to 119, the group gets 500. The newest 100 chats are thus
  // the group and the users 1021 to 1119: the stale mark of 1119 is asked about and goes, that of
  // 1000 is not and stays.
  const others = Array.from({ length: 120 }, (_, i) => ({ id: 1000 + i, type: 'user', order: i }));
  const group = { id: GROUP, type: 'group', order: 500 };
  dispatch(chatsActions.applySorts([...others, group] as TimelineItem[]));
  const stale: ActiveChatCall = { callId: 'old', media: 'audio', participants: [], createdAt: 0 };
  for (const chatId of [1119, 1000]) {
    dispatch(callsActions.chatCallStarted({ chatId, chatType: 'user', call: stale }));
  }

  dispatch(resyncCallsOnReconnect());
  await vi.waitFor(() => expect(state().users.entities.get(2)?.name).toBe('Максим Дроздов'));
  expect(state().calls.activeByChat).toEqual({
    'group:101': { callId, media: 'video', participants: [2], createdAt: expect.any(Number) },
    'user:1000': stale,
  });
  expect(sent('getActiveCalls')).toMatchObject([{ chats: { length: 100 } }]);

  // The calls are asked for anew, but user 2 is in the store by now.
  dispatch(resyncCallsOnReconnect());
  await vi.waitFor(() => expect(sent('getActiveCalls')).toHaveLength(2));
  expect(sent('getUsers')).toHaveLength(1);
});

test('a call can be joined before the names of its people have come', async () => {
  const { dispatch, server, state } = client;
  const chat = { chatId: 103, chatType: 'group' } as const;
  const call = { ...chat, callId: 'new', media: 'audio', participants: [3], createdAt: 0 };
  server.faults.answerNext('getActiveCalls', { status: true, calls: [call] });
  server.faults.holdAnswers('getUsers');
  // The names are still held back, so this would not resolve if loading waited for them.
  expect(await dispatch(loadActiveCalls([chat]))).toBe(true);
  expect(state().users.entities.get(3)).toBeUndefined();
  server.faults.clear();
  await vi.waitFor(() => expect(state().users.entities.get(3)).toBeDefined());
});

test.each([
  ['a refusal', { error: 'UNAVAILABLE' }],
  ['another refusal', { status: false, errors: ['UNAVAILABLE'] }],
])('%s leaves the marks as they are', async (_, reply) => {
  const { dispatch, server, state } = client;
  const before = state().calls.activeByChat;
  server.faults.answerNext('getActiveCalls', reply);
  await dispatch(loadActiveCalls([{ chatId: GROUP, chatType: 'group' }]));
  expect(state().calls.activeByChat).toBe(before);
  // Without a mark there would be nothing that a refusal could wipe out.
  expect(before).not.toEqual({});
});

test('an answer that comes after a logout changes nothing', async () => {
  const { dispatch, sent, server, state } = client;
  join('a');
  const before = state().calls;
  server.faults.holdAnswers('getActiveCalls');
  server.faults.holdAnswers('callState');
  const answered = Promise.all([
    dispatch(loadActiveCalls([{ chatId: 2, chatType: 'user' }])),
    dispatch(syncCallState('a')),
  ]);
  await vi.waitFor(() => expect(sent('callState')).toEqual([{ callId: 'a' }]));
  // The session ends before the held answers are let go. It leaves `calls` as it was, so whatever
  // a late answer wrote would show.
  endSession();
  server.faults.clear();
  await answered;
  expect(state().calls).toBe(before);
  dispatch(callsActions.left({ callId: 'a' }));
});

test('after a reconnect the server hears of the call that was left, and tells of the present one', async () => {
  const { dispatch, loseAnswer, sent, state } = client;
  join('left');
  loseAnswer('callHangup');
  await dispatch(hangupCall('left'));
  join('present');
  dispatch(resyncCallsOnReconnect());
  // The server doesn't know it any more.
  await vi.waitFor(() => expect(state().calls.current?.phase).toBe('ended'));
  // The first hangup went unheard and is sent once more; the present call, unknown to the server,
  // gets none.
  expect(sent('callHangup')).toEqual([{ callId: 'left' }, { callId: 'left' }]);
  expect(sent('callState').at(-1)).toEqual({ callId: 'present' });
});

test('a call that ends while the calls are asked for stays over', async () => {
  const { dispatch, server, state } = client;
  const chat = { chatId: 102, chatType: 'group' } as const;
  const call = { ...chat, callId: 'short', media: 'audio', participants: [2], createdAt: 0 };
  server.faults.answerNext('getActiveCalls', { status: true, calls: [call] });
  const loading = dispatch(loadActiveCalls([chat]));
  // Runs before the answer is handled, which still lists the call. If the answer won, the chat
  // would keep the mark of a call that is over.
  dispatch(callsActions.chatCallEnded({ callId: 'short' }));
  await loading;
  expect(state().calls.activeByChat['group:102']).toBeUndefined();
});
