// @vitest-environment jsdom
import { Messenger } from '@/lib/messenger';
import { callScreenUser } from '@/platform/calls/callScreen.web';
import { createStore } from '@/store/store';

import { callsActions } from '../slice';
import { keepCallsRunning } from './keepCallsRunning';
import { tieCalls } from './systemCalls';

/**
 * The mock's factory is moved above the imports, so the function it uses has to be hoisted with
 * it.
 */
const keepRunning = vi.hoisted(() => vi.fn());
vi.mock('@/platform/calls/keepRunning', () => ({ keepRunning }));

let store: ReturnType<typeof createStore>;
/**
 * The async variant also lets promises settle, so even 0 ms is enough for a report to go through.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

beforeEach(async () => {
  vi.useFakeTimers();
  vi.spyOn(Messenger, 'emit').mockResolvedValue({ status: true });
  callScreenUser.restart();
  callScreenUser.turnOn();
  store = createStore();
  await tieCalls(store);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const place = (callId: string, alreadyActive = false) =>
  store.dispatch(
    callsActions.outgoingStarted({
      callId,
      seq: 1,
      media: 'audio',
      chatId: 2,
      chatType: 'user',
      alreadyActive,
      grant: null,
    }),
  );
/** It can't be told yet whom it is for. */
const ring = () =>
  callScreenUser.ring({
    eventId: 'b',
    serverCallId: 'b',
    hasVideo: false,
    caller: { id: '3', displayName: 'Вера' },
    metadata: { chatId: 3, chatType: 'user', media: 'audio', seq: 1, createdAt: 0, expiresAt: 1 },
  });

// At 3000 ms the refused report is still within its 4000 ms of patience, and the removal wakes it.
// In the second half the wait runs out at 4000, the last try is refused as well, and room made at
// 4500 comes too late.
test('a phone that is busy is told of the call once it has room, but not much later', async () => {
  await ring();
  place('a');
  await pass(3000);
  callScreenUser.end();
  await pass(0);
  expect(callScreenUser.shown()).toMatchObject({ origin: 'outgoingApp' });

  store.dispatch(callsActions.ended({ callId: 'a', seq: 2, reason: 'busy' }));
  expect(callScreenUser.past().at(-1)).toMatchObject({ reason: 'remoteEnded' });
  await ring();
  place('c');
  await pass(4500);
  callScreenUser.end();
  await pass(1000);
  expect(callScreenUser.shown()).toBeNull();
});

// Both dispatches run before the phone's promise settles, so the session starts for a call that is
// already over and has to be ended on arrival.
test('a call that is over before the phone has taken it leaves nothing there', async () => {
  place('a', true);
  store.dispatch(callsActions.left({ callId: 'a' }));
  await pass(0);
  expect([callScreenUser.shown(), callScreenUser.past()]).toMatchObject([
    null,
    [{ reason: 'remoteEnded' }],
  ]);
});

// The second call comes 10 s after the first has ended, within the 15 s of grace, so no 'nothing'
// is heard between them. The 20 s at the end outlast that grace.
test('the app goes on in the background for a call, and a little longer to tell of its end', async () => {
  keepCallsRunning(store);
  // Taking the recorded calls out makes a second reading show just what came since the first.
  const kept = () => keepRunning.mock.calls.splice(0).flat();
  place('a');
  store.dispatch(callsActions.left({ callId: 'a' }));
  await pass(10_000);
  place('b');
  expect(kept()).toEqual(['timers and media', 'timers', 'timers and media']);
  store.dispatch(callsActions.ended({ callId: 'b', seq: 2, reason: 'completed' }));
  await pass(20_000);
  expect(kept()).toEqual(['timers', 'nothing']);
});
