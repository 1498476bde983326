/*
 * Runs createPublisher against a fake room and checks what becomes of the camera when the user's
 * switch, the device and the room change at overlapping times. The helper enter joins at once with
 * the camera wanted, so each test first waits for the publisher to settle before it counts on a
 * published track. After that the tests flip the switch, hold the camera's opening or emit track
 * events, and look at the flags and spies of the fake tracks.
 */
import { EventEmitter } from 'node:events';

import type { LocalTrackPublication, Room } from 'livekit-client';

import { createPublisher } from './publishing';
import type { OwnMedia } from '../types';

vi.mock('./client', () => ({}));

/** A device whose track opens anew with each switch to on, as cameras do, and as slowly as the test wants. */
class FakeTrack extends EventEmitter {
  isMuted = false;
  isLive = true;
  /**
   * This stop is a different one from the track's own below: closeIfOff calls this one, drop calls
   * the other, which clears isLive.
   */
  mediaStreamTrack = { enabled: true, readyState: 'live', stop: vi.fn() };
  constructor(private readonly opens: () => Promise<unknown>) {
    super();
  }
  async mute() {
    this.isMuted = true;
  }
  async unmute() {
    // Until this resolves the track counts as muted and the publisher stays busy with the camera.
    await this.opens();
    this.isMuted = false;
  }
  stop() {
    this.isLive = false;
  }
}

const enter = () => {
  const wanted: OwnMedia = { micOn: false, camOn: true };
  const published: FakeTrack[] = [];
  let opening = Promise.resolve();
  const localParticipant = {
    // The variable is read at each unmute, so holdCamera also holds up tracks that were created
    // before it.
    createTracks: async () => [new FakeTrack(() => opening)],
    publishTrack: async (track: FakeTrack) => void published.push(track),
    getTrackPublications: () => published.map((track) => ({ track })),
  };
  const publisher = createPublisher({ localParticipant } as unknown as Room, {
    wants: () => wanted,
    onSwitchedOff: (off) => Object.assign(wanted, off),
    onCameraSent() {},
  });
  publisher.joined();
  return {
    publisher,
    published,
    async choose(camOn: boolean) {
      wanted.camOn = camOn;
      publisher.settle();
      await settled();
    },
    holdCamera() {
      let release = () => {};
      opening = new Promise((resolve) => (release = resolve));
      // A promise runs its executor at once, so release is already the real resolver here.
      return release;
    },
  };
};

/**
 * A timer runs after the promise callbacks that are waiting, and the fakes use nothing slower
 * unless the camera is held.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

test('a camera that opens while the room is lost is seen in the next one', async () => {
  const { publisher, published, choose, holdCamera } = enter();
  await settled();
  // Mutes the first track but keeps it, so the next switch to on unmutes it instead of creating
  // another.
  await choose(false);
  const open = holdCamera();
  await choose(true);
  // The camera is busy opening, so lost leaves its track alone; settle drops it once the opening
  // is done.
  publisher.lost();
  // The fake room doesn't forget its tracks by itself.
  published.splice(0);
  publisher.joined();
  open();
  await expect.poll(() => published.map(({ isLive }) => isLive)).toEqual([true]);
});

test('a switch that is used while the room takes a track in reaches the room', async () => {
  const { publisher, published } = enter();
  await settled();
  const [track] = published;
  const told = vi.fn();
  track.on('muted', told);
  const tell = (muted: boolean) =>
    publisher.published({ track, trackInfo: { muted } } as unknown as LocalTrackPublication);
  tell(false);
  expect(told).not.toHaveBeenCalled();
  // The fake emits nothing when muted, so the one event expected below comes from
  // publisher.published, which finds the track muted and the room's record not.
  await track.mute();
  tell(false);
  expect(told).toHaveBeenCalledOnce();
});

test('a camera that opens anew only after it has been turned off is closed again', async () => {
  const { published, choose } = enter();
  await settled();
  const [track] = published;
  track.emit('restarted', track);
  expect(track.mediaStreamTrack.stop).not.toHaveBeenCalled();
  await choose(false);
  track.emit('restarted', track);
  expect(track.mediaStreamTrack.stop).toHaveBeenCalledOnce();
});
