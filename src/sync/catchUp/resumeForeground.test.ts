// @vitest-environment jsdom
import { chatsActions } from '@/chats/slice';
import * as clientLog from '@/lib/clientLog';
import { Messenger } from '@/lib/messenger';
import { loadHistory } from '@/messages/requests';
import { authActions } from '@/session/slice';
import { createStore } from '@/store/store';

import { resumeForeground } from './resumeForeground';
import { startStallProbe, worstStall } from './stallProbe';
import { signedIn } from '../../../test/signedIn';

/**
 * The first group is the one on screen; the other five get their messages later than it does.
 */
const [OPEN, ...BUSIER] = [50, 51, 52, 53, 54, 55];

const content = {
  people: [
    { id: 1, phone: '+70000000001', name: 'Анна', seenMinutesAgo: 5 },
    { id: 2, name: 'Илья', seenMinutesAgo: 5 },
  ],
  groups: [OPEN, ...BUSIER].map((id) => ({ id, name: 'Дача', owner: 1, members: [1, 2] })),
  channels: [],
  bots: [],
  conversations: [],
};

let client: Awaited<ReturnType<typeof signedIn>>;
/**
 * Stands in for the real report, so that the tests can read what would be sent. Clearing it after
 * each test keeps the call counts and the last call from leaking into the next one.
 */
const report = vi.spyOn(clientLog, 'capturePerf').mockReturnValue();

beforeAll(async () => {
  client = await signedIn(1, { content });
});
afterAll(() => client.close());
afterEach(() => report.mockClear());

test('a return to the app reconnects, brings everything up to date and reports the times', async () => {
  await client.dispatch(loadHistory(2, 'user'));
  client.dispatch(chatsActions.setFocused({ key: 'user:2', token: 'screen' }));
  // Kept to compare by identity: a resume has to end with another socket object, not with this
  // one.
  const { socket } = Messenger;
  const missed = client.server.say(2, { chatId: 1, chatType: 'user' }, 'Ты где?');
  await client.dispatch(resumeForeground());

  expect(Messenger.socket).not.toBe(socket);
  expect(client.state().messages.byChat.get('user:2')?.ids.at(-1)).toBe(missed.id);
  expect(client.state().chats.items.size).toBeGreaterThan(5);
  // How long the steps take varies from run to run, so any number will do for the times. The other
  // fields are exact: zero rows before shows that the list was counted before the timeline filled
  // it.
  expect(report.mock.lastCall).toEqual([
    'resume',
    {
      ...Object.fromEntries(
        ['reconnectMs', 'timelineMs', 'tailMs', 'deferredMs', 'sweepMs', 'totalMs', 'stallMs'].map(
          (name) => [name, expect.any(Number)],
        ),
      ),
      sweptChats: 1,
      sweepSkipped: 0,
      hadFocusedChat: true,
      stayedActive: true,
      stallCapped: false,
      listRowsBefore: 0,
    },
  ]);
});

test('the open chat has no gap after it, even when others are busier', async () => {
  const { dispatch, server, state } = client;
  const say = (chatId: number) => server.say(2, { chatId, chatType: 'group' }, 'Ты где?');
  say(OPEN);
  await dispatch(loadHistory(OPEN, 'group'));
  dispatch(chatsActions.setFocused({ key: `group:${OPEN}`, token: 'screen' }));
  // One message came before the history was loaded and 60 come after it, so a chat without a hole
  // holds 61. Each busier group then gets a newer message, which leaves the open chat the one with
  // the oldest news.
  for (let missed = 0; missed < 60; missed++) say(OPEN);
  for (const group of BUSIER) {
    say(group);
    await dispatch(loadHistory(group, 'group'));
  }
  await dispatch(resumeForeground());
  expect(state().messages.byChat.get(`group:${OPEN}`)?.ids).toHaveLength(61);
});

test('without a connection it reports what it got to, without a token nothing', async () => {
  // The very first step fails, so no step gets to write its time and the zeros they start with are
  // what is reported.
  const connect = vi.spyOn(Messenger, 'authenticated').mockRejectedValue(new Error('offline'));
  await client.dispatch(resumeForeground());
  expect(report.mock.lastCall?.[1]).toMatchObject({ failed: true, reconnectMs: 0, tailMs: 0 });

  const signedOut = createStore();
  signedOut.dispatch(authActions.tokenRestored(null));
  await signedOut.dispatch(resumeForeground());
  // Both counts are still 1 from the run before: without a token the thunk returns before it
  // connects or reports.
  expect(connect).toHaveBeenCalledTimes(1);
  expect(report).toHaveBeenCalledTimes(1);
  connect.mockRestore();
});

test('a stall is the delay of a tick, and a probe ends by itself', () => {
  // The gaps are 100, 250 and 100 ms; less the tick of 100 the worst is 150. A gap of 90 would
  // give -10 and counts as 0, and a single timestamp has no gap at all.
  expect(worstStall([0, 100, 350, 450])).toBe(150);
  expect(worstStall([0, 90])).toBe(0);
  expect(worstStall([5])).toBe(0);

  vi.useFakeTimers();
  const stop = startStallProbe();
  // The probe stops at 300 timestamps, the first of them taken at the start, so after 299 ticks or
  // 29.9 seconds. A minute is well past that, and no timer may be left even though nobody has
  // called stop yet.
  vi.advanceTimersByTime(60_000);
  expect(vi.getTimerCount()).toBe(0);
  expect(stop()).toEqual({ stallMs: 0, stayedActive: true, stallCapped: true });
  vi.useRealTimers();
});
