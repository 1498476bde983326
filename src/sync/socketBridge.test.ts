// @vitest-environment jsdom
import { chatsActions } from '@/chats/slice';
import { subscribeTypingForChats } from '@/chats/typing/subscriptions';
import * as clientLog from '@/lib/clientLog';
import { config } from '@/lib/config';
import { Messenger } from '@/lib/messenger';
import { sendMessage } from '@/messages/outbox/sendMessage';
import { messagesActions } from '@/messages/slice';
import { pushActions } from '@/notifications/registration/slice';
import { subscribeOnline } from '@/people/online';
import { authActions } from '@/session/slice';
import { createStore } from '@/store/store';

import { resumeForeground } from './catchUp/resumeForeground';
import { attachSocketBridge } from './socketBridge';
import { startServer, type LocalServer } from '../../server/start';

/**
 * One store and one bridge serve all tests here, so the state and the connection carry over from
 * each test to the next.
 */
const store = createStore();
let server: LocalServer;

beforeAll(async () => {
  // Answers that come late would mix the requests of two connections.
  server = await startServer({ quiet: true, habits: '' });
  // The address has to be in place before the first test connects.
  Object.assign(config, { socketUrl: server.url });
  attachSocketBridge(store);
});
afterAll(async () => {
  Messenger.logout();
  await server.close();
});

/**
 * Hands a value straight to the listeners as if it had come through the socket, so that values can
 * be tried which the server wouldn't send.
 */
const push = (raw: unknown) => Messenger.listeners.get('message')?.forEach((take) => take(raw));

const isConnected = () => store.getState().connection.status === 'connected';

test('only a connection with a token starts a session', async () => {
  await Messenger.connectAnonymous();
  expect(isConnected()).toBe(true);
  // Even a start event with a user id must not sign anybody in on a connection without a token.
  push({ type: 'start', data: { userId: 1 } });
  expect(store.getState().auth.userId).toBeNull();

  await Messenger.authenticated(server.tokenFor(2));
  await vi.waitFor(() => expect(store.getState().auth.phase).toBe('authenticated'));
  expect(store.getState().auth.userId).toBe(2);
});

test('every connect with a token brings everything up to date, in the same order', async () => {
  const { dispatch } = store;
  await Messenger.connectAnonymous();
  const jwt = server.tokenFor(2);
  dispatch(authActions.tokenReceived({ jwt, userId: 2 }));
  dispatch(pushActions.setEnabled(true));
  // One chat, one message and two subscriptions give the catching up something to ask about.
  dispatch(chatsActions.addTimeline({ items: [{ id: 1, type: 'user', order: 1 }], rooms: {} }));
  const messages = [{ id: 1, from: 1, date: 1 }];
  dispatch(messagesActions.historyLoaded({ chatKey: 'user:1', messages, hasMore: false }));
  subscribeOnline([1]);
  subscribeTypingForChats([{ id: 1, type: 'user' }]);

  // This is the order of the steps in resync, seen from the server.
  const steps = [
    'message',
    'getGroupsAndContacts',
    'getUnread',
    'sync',
    'getDrafts',
    'getScheduledMessages',
    'subscribeOnline',
    'subscribeChats',
    'getActiveCalls',
    'addPushReceiver',
    'getMyChannels',
  ];
  /** Each once, in the order in which they came; other requests have their own. */
  const receivedSteps = () => {
    // A Set keeps the place of the first occurrence: message, sync, message becomes message, sync.
    // Types outside the list are dropped.
    const types = server.received.map(({ type }) => type);
    return [...new Set(types)].filter((type) => steps.includes(type));
  };
  // The subscription made above must have arrived before the list is emptied, or it would turn up
  // among the steps of the next connection.
  await vi.waitFor(() => expect(receivedSteps()).toContain('subscribeChats'));
  // Written before the connection with a token exists, so its sending has to be the first step
  // once there is one.
  void dispatch(sendMessage(1, 'user', 'Выхожу'));
  server.received.length = 0;
  await Messenger.authenticated(jwt);
  await vi.waitFor(() => expect(receivedSteps()).toEqual(steps));

  server.faults.cut();
  // The message below must be written while nothing is connected, so the store has to have noticed
  // the cut first.
  await vi.waitFor(() => expect(isConnected()).toBe(false));
  void dispatch(sendMessage(1, 'user', 'Еду'));
  server.received.length = 0;
  // The last one is for the first connection of a session.
  await vi.waitFor(() => expect(receivedSteps()).toEqual(steps.slice(0, -1)));
  expect(isConnected()).toBe(true);
});

test('a return from the background that replaces the connection is seen as a reconnect', async () => {
  const jwt = server.tokenFor(2);
  await Messenger.authenticated(jwt);
  const seen: boolean[] = [];
  const stop = store.subscribe(() => {
    // Only changes are noted, starting from connected. One drop and one return give [false, true];
    // a connection that was replaced silently would leave the list empty.
    if (isConnected() !== (seen.at(-1) ?? true)) seen.push(isConnected());
  });
  await store.dispatch(resumeForeground());
  stop();
  expect(seen).toEqual([false, true]);
});

test('a malformed event changes nothing and is reported once', () => {
  const report = vi.spyOn(clientLog, 'captureError').mockReturnValue();
  const before = store.getState();
  // Each value is paired with the word that the report uses for it. null has its own, since typeof
  // null is 'object'.
  for (const [raw, kind] of [
    [null, 'null'],
    ['start', 'string'],
    [7, 'number'],
    [{ data: {} }, 'object'],
    [{ type: 5 }, 'object'],
  ] as const) {
    push(raw);
    const error = new Error(`socketBridge: malformed server event (${kind})`);
    expect(report).toHaveBeenLastCalledWith(error, 'socket');
  }
  // Five values and five reports: with the check inside the loop this rules out a second report
  // for any of them.
  expect(report).toHaveBeenCalledTimes(5);

  // An unknown type, a start without a body and a name that every plain object inherits are all
  // passed over without a report.
  for (const raw of [{ type: 'unheardOf' }, { type: 'start' }, { type: 'constructor' }]) push(raw);
  push({ type: 'start', data: { userId: 'one' } });
  expect(report).toHaveBeenCalledTimes(5);
  // A message event without its message is different: it does get reported, as a malformed body.
  push({ type: 'message', data: { chatId: 1, chatType: 'user' } });
  expect(report).toHaveBeenLastCalledWith(new Error('malformed body of message'), 'socket');
  // The very same state object after all these events means that none of them got as far as a
  // change.
  expect(store.getState()).toBe(before);
});
