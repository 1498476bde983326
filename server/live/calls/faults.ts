import type { Rooms } from '../../rooms/rooms';

const GRANT_LIFE_MS = 3_600_000;

/** Misbehaviour around the media of calls. */
export class CallFaults {
  /** Calls begin, go on and end, but nobody is let into their rooms. */
  refusesMedia = false;
  /** How long permissions to join a room are good; 0 gives out those that have expired. */
  grantLifeMs = GRANT_LIFE_MS;

  constructor(private readonly rooms: Rooms) {}

  /** All rooms are gone at once, and nobody gets in before the time is over. */
  restartMediaServer(downMs = 0) {
    this.rooms.restart(downMs);
  }

  /** Breaks the person's line to the media server; the client comes back by itself. */
  cutMedia(userId: number) {
    for (const { socket } of this.rooms.peersOf(userId)) socket.terminate();
  }

  /** What everybody in the room is told about the person's line. */
  setQuality(userId: number, quality: 'excellent' | 'good' | 'poor' | 'lost') {
    this.rooms.qualities.set(userId, quality);
  }

  clear() {
    this.refusesMedia = false;
    this.grantLifeMs = GRANT_LIFE_MS;
    this.rooms.qualities.clear();
  }
}
