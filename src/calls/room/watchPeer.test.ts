/*
 * Plays short stories of room events to watchPeer on a fake clock and checks after how many
 * seconds it reports the peer as gone, if it does. A word in a story sets who is in the room and
 * then fires one event; a number lets that many seconds pass. The result counts from the start of
 * the story, so it includes the time before the peer left.
 */
import type { Room } from 'livekit-client';

import { createListeners } from '@/lib/listeners';

import { watchPeer } from './watchPeer';

vi.mock('./client', async (original) => ({
  ...(await original<object>()),
  // Answers each event name with itself, so RoomEvent.Connected is 'Connected' and matches the
  // names used in the stories.
  roomClient: () => ({ RoomEvent: new Proxy({}, { get: (_, name) => name }) }),
}));

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/** Words of what happens to the room; numbers are seconds that pass. */
const secondsUntilEnd = (...story: (string | number)[]) => {
  const events = new Map<string, ReturnType<typeof createListeners>>();
  // Creates the listeners of an event on first use, so an event that nobody listens to can be told
  // as well.
  const of = (event: string) =>
    events.get(event) ?? events.set(event, createListeners()).get(event)!;
  const remoteParticipants = new Map();
  const room = {
    remoteParticipants,
    on: (event: string, listener: () => void) => void of(event).subscribe(listener),
    off() {},
  };
  const start = Date.now();
  let end: number | undefined;
  watchPeer(room as unknown as Room, () => (end = (Date.now() - start) / 1000));
  // The flag says whether the peer is in the room once the event has happened.
  const happens: Record<string, [string, boolean]> = {
    comes: ['ParticipantConnected', true],
    goes: ['ParticipantDisconnected', false],
    lost: ['Reconnecting', false],
    'back alone': ['Reconnected', false],
    'back together': ['Reconnected', true],
    'joined anew': ['Connected', false],
  };
  for (const step of story) {
    if (typeof step === 'number') {
      vi.advanceTimersByTime(step * 1000);
      continue;
    }
    const [event, isThere] = happens[step];
    // Has to come before the event is told, because watchPeer looks at the size of this map when
    // it hears of it.
    if (isThere) remoteParticipants.set('peer', {});
    else remoteParticipants.clear();
    of(event).tell();
  }
  return end;
};

// Leaving at 10 with 4 seconds of grace gives 14. Joining anew at 15 with 30 seconds of patience
// gives 45, while a peer who comes 20 seconds after the return is in time.
test.each<[string, (string | number)[], number | undefined]>([
  ['the other one has left', ['comes', 10, 'goes', 60], 14],
  ['and came back in time', ['comes', 10, 'goes', 3, 'comes', 60], undefined],
  ['has never been there', ['joined anew', 60], undefined],
  ['seems gone while the room is lost', ['comes', 10, 'goes', 'lost', 60], undefined],
  ['is there again', ['comes', 10, 'goes', 'lost', 5, 'back together', 60], undefined],
  [
    'returns later than this device',
    ['comes', 10, 'lost', 5, 'back alone', 20, 'comes', 60],
    undefined,
  ],
  ['has not returned', ['comes', 10, 'lost', 5, 'joined anew', 60], 45],
])('%s', (_, story, end) => expect(secondsUntilEnd(...story)).toBe(end));
