// @vitest-environment jsdom
import { randomUUID } from 'node:crypto';

import { Messenger } from '@/lib/messenger';

import { ingestIncomingRing, type IncomingRing } from './rings';
import { TestClient } from '../../../server/testClient';
import { signedIn } from '../../../test/signedIn';
import { callsActions } from '../slice';

/**
 * Checks when a ring counts as ringing on this device, how often the caller is told so, and when
 * the ring ends. Both tests feed rings to one shared client through `ring`, so the first has to
 * leave its last call before the second begins. The clock is faked to step over the pause between
 * two notices and the life of a ring.
 */
const ME = 1;
const CALLER = 2;
const RING_MS = 45_000;

let client: Awaited<ReturnType<typeof signedIn>>;
let caller: TestClient;

beforeAll(async () => {
  client = await signedIn(ME);
  caller = new TestClient(client.server, client.server.tokenFor(CALLER));
  await caller.next('start');
});
afterEach(() => vi.useRealTimers());
afterAll(async () => {
  caller.close();
  await client.close();
});

const ring = (more: Partial<IncomingRing> = {}) => {
  // The server's clock is an hour ahead.
  const createdAt = Date.now() + 3_600_000;
  return client.dispatch(
    ingestIncomingRing({
      callId: 'a',
      seq: 1,
      chatType: 'user',
      chatId: CALLER,
      media: 'audio',
      from: { userId: CALLER, name: 'Илья', avatar: null },
      createdAt,
      expiresAt: createdAt + RING_MS,
      ...more,
    }),
  );
};
const ringing = () => client.state().calls.current?.callId;

test('the caller hears that it rings here, now and then', async () => {
  const { callId } = await caller.ask<{ callId: string }>('callStart', {
    chatId: ME,
    chatType: 'user',
    media: 'audio',
    clientCallId: randomUUID(),
  });
  const send = vi.spyOn(Messenger, 'send');
  expect([ring({ callId }), ring({ callId })]).toEqual([true, true]);
  expect((await caller.next('callRinging')).data).toMatchObject({ callId });
  expect(send).toHaveBeenCalledTimes(1);
  // Only the date is faked, so real timers go on working. A notice is held back while less than
  // 3000 ms have passed, so exactly 3000 is enough for the next.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3000 });
  expect(ring({ callId })).toBe(true);
  expect(send).toHaveBeenCalledTimes(2);

  expect(ring({ callId: 'second' })).toBe(false);
  client.dispatch(callsActions.ringDismissed({ callId }));
  client.dispatch(callsActions.left({ callId }));
  expect(ring({ callId })).toBe(false);
  expect(send).toHaveBeenCalledTimes(2);

  // Offline it rings all the same, and the first chance to tell is taken.
  vi.spyOn(Messenger, 'isConnected').mockReturnValueOnce(false);
  expect(ring({ callId: 'third' })).toBe(true);
  expect(send).toHaveBeenCalledTimes(2);
  // The try without a connection left no time in `toldAt`, so this one need not wait although the
  // clock stands still.
  ring({ callId: 'third' });
  expect(send).toHaveBeenCalledTimes(3);
  client.dispatch(callsActions.left({ callId: 'third' }));
});

test('a ring ends after the time between its two dates, whatever the clocks say', () => {
  vi.useFakeTimers();
  ring();
  vi.advanceTimersByTime(RING_MS - 1000);
  // A repeated ring starts no new timer: the first one still ends it at 45 s, one second from
  // here.
  ring({ seq: 2 });
  expect(ringing()).toBe('a');
  // The user sets the clock back.
  vi.setSystemTime(Date.now() - 3_600_000);
  vi.advanceTimersByTime(1000);
  expect(ringing()).toBeUndefined();

  // The difference is negative and is raised to 0, so the ring ends at once.
  ring({ expiresAt: 0 });
  vi.advanceTimersByTime(0);
  expect(ringing()).toBeUndefined();

  // Far more than a timer can hold, which must not end the ring early.
  ring({ expiresAt: Number.MAX_SAFE_INTEGER });
  vi.advanceTimersByTime(RING_MS);
  expect(ringing()).toBe('a');
});
