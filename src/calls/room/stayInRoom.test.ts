// @vitest-environment jsdom
import { EventEmitter } from 'node:events';

import type { Room } from 'livekit-client';

import { Messenger } from '@/lib/messenger';
import { connectionActions } from '@/store/connectionSlice';
import { createStore } from '@/store/store';

import { stayInRoom } from './stayInRoom';
import { callsActions } from '../slice';

vi.mock('./client', async (original) => ({
  ...(await original<object>()),
  // All event names are undefined here and the test emits nothing on the room, so only timers and
  // the store drive the join loop.
  roomClient: () => ({ RoomEvent: {}, DisconnectReason: {} }),
}));

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('after a long outage the call goes on as soon as there is a connection', async () => {
  const store = createStore();
  const call = { callId: 'a', seq: 1, media: 'audio', chatType: 'group', chatId: 101 } as const;
  const grant = { url: 'wss://rooms', token: 'key', expiresAt: null };
  store.dispatch(callsActions.outgoingStarted({ ...call, alreadyActive: true, grant }));
  const snapshot = { ...call, state: 'active', members: [], moderatorIds: [] };
  // While asking fails, only the first attempt, which has a fresh grant, gets as far as connect.
  const ask = vi.spyOn(Messenger, 'emit').mockRejectedValue(new Error('offline'));

  // The media server may be back a moment later.
  let failures = 2;
  const room = Object.assign(new EventEmitter(), {
    state: 'disconnected',
    localParticipant: { getTrackPublications: () => [] },
    async connect() {
      // Compared before it is lowered: 2 and 1 throw, 0 lets the third attempt through.
      if (failures-- > 0) throw new Error('out of reach');
      room.state = 'connected';
    },
    async disconnect() {},
  });
  const leave = stayInRoom(room as unknown as Room, store, 'a');
  // The pauses grow from 1 to 2, 4, 8 and then 15 seconds, so the loop asks several times in this
  // minute without connecting.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(failures).toBe(1);

  ask.mockResolvedValue({ ...grant, call: snapshot });
  store.dispatch(connectionActions.setStatus('connected'));
  // The new connection sets the pause back to 1000 and ends the wait, then the loop's step doubles
  // it to 2000. The second failure is thus followed by exactly this wait before the connect that
  // succeeds.
  await vi.advanceTimersByTimeAsync(2000);
  expect(room.state).toBe('connected');
  leave();
});
