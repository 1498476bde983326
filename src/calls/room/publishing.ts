import type {
  LocalTrack,
  LocalTrackPublication,
  LocalVideoTrack,
  Room,
  Track,
  TrackEvent,
} from 'livekit-client';
import { AppState } from 'react-native';

import { pause } from '@/lib/pause';
import { warnBg } from '@/lib/warnBg';

import { captureFacing, noteTrackFacing } from './facing';
import type { OwnMedia } from '../types';

type Device = 'microphone' | 'camera';

const DEVICES: Device[] = ['microphone', 'camera'];
const SWITCHES = { microphone: 'micOn', camera: 'camOn' } as const;
const RETRY_MS = 2000;

interface Options {
  /** The user's last word; nothing once the call is over. */
  wants: () => OwnMedia | undefined;
  /** The device isn't to be had, or a moderator has silenced it: its switch must say so. */
  onSwitchedOff: (off: Partial<OwnMedia>) => void;
  onCameraSent: () => void;
}

/** Sends microphone and camera into the room as the user wants it, whatever the room goes through meanwhile. */
export const createPublisher = (room: Room, { wants, onSwitchedOff, onCameraSent }: Options) => {
  const me = room.localParticipant;
  const tracks = new Map<Device, LocalTrack>();
  const busy = new Set<Device>();
  let isIn = false;
  let roomsLost = 0;
  let isOver = false;

  const isWanted = (device: Device) => !isOver && wants()?.[SWITCHES[device]] === true;
  const isOn = (device: Device) => tracks.get(device)?.isMuted === false;

  const drop = (device: Device) => {
    tracks.get(device)?.stop();
    tracks.delete(device);
  };

  /** A camera that is turned off while it opens anew, to look the other way or after a break, stays closed. */
  const closeIfOff = ({ isMuted, mediaStreamTrack }: LocalTrack) => {
    if (isMuted && !busy.has('camera')) mediaStreamTrack.stop();
  };

  /** Tells whether there is something new to publish. */
  const capture = async (device: Device) => {
    const earlier = tracks.get(device);
    try {
      if (earlier) await earlier.unmute();
      else {
        const facing = wants()?.facing ?? 'user';
        const [track] = await me.createTracks(
          device === 'camera' ? { video: captureFacing(facing) } : { audio: true },
        );
        tracks.set(device, track);
        if (device === 'camera') {
          noteTrackFacing(track, facing);
          track.on('restarted' as TrackEvent.Restarted, closeIfOff);
        }
      }
    } catch (error) {
      warnBg(`${device} capture failed`, error);
      onSwitchedOff({ [SWITCHES[device]]: false });
    }
    return earlier ? undefined : tracks.get(device);
  };

  const turnOn = async (device: Device) => {
    const track = await capture(device);
    // The user may have thought better of it while the phone asked for permission.
    if (!isWanted(device)) return track && drop(device);
    try {
      if (track) await me.publishTrack(track);
    } catch (error) {
      warnBg(`${device} publishing failed`, error);
      return drop(device);
    }
    if (device === 'camera') onCameraSent();
  };

  const settle = async (device: Device) => {
    if (busy.has(device)) {
      // Silence doesn't wait for what is under way.
      const track = tracks.get(device)?.mediaStreamTrack;
      if (track) track.enabled = isWanted(device);
      return;
    }
    busy.add(device);
    while (isIn && isWanted(device) !== isOn(device)) {
      const wanted = isWanted(device);
      const [published, lostBefore] = [tracks.get(device), roomsLost];
      if (wanted) await turnOn(device);
      else await published?.mute();
      if (published && roomsLost !== lostBefore) {
        // The next room doesn't know it.
        drop(device);
        continue;
      }
      if (wanted !== isOn(device) && wanted === isWanted(device)) await pause(RETRY_MS);
    }
    busy.delete(device);
    if (isOver) drop(device);
  };

  const settleAll = () => DEVICES.forEach((device) => void settle(device));

  return {
    settle: settleAll,

    joined() {
      isIn = true;
      settleAll();
    },

    /** The room brings its tracks back by itself, as far as it can. */
    rejoined() {
      const published = new Set(me.getTrackPublications().map(({ track }) => track));
      for (const device of DEVICES) {
        if (!busy.has(device) && !published.has(tracks.get(device))) drop(device);
      }
      settleAll();
    },

    lost() {
      isIn = false;
      roomsLost += 1;
      for (const device of DEVICES) if (!busy.has(device)) drop(device);
    },

    /** Told of every track that the room has taken in: a switch used meanwhile didn't reach it. */
    published({ track, trackInfo }: LocalTrackPublication) {
      if (!track || track.isMuted === trackInfo?.muted) return;
      track.emit((track.isMuted ? 'muted' : 'unmuted') as TrackEvent.Muted, track);
    },

    /** Told of every track of the user that falls silent. */
    muted(source: Track.Source) {
      const track = tracks.get('microphone');
      const isOwnDoing = busy.has('microphone') || !isWanted('microphone');
      if (source !== 'microphone' || isOwnDoing) return;
      if (track?.mediaStreamTrack.readyState === 'live') onSwitchedOff({ micOn: false });
      // A device that died isn't anybody's word. In the background it is asked for when the user comes back.
      else if (AppState.currentState === 'active') settleAll();
    },

    /** The phone takes the camera from an app in the background, often without a word. */
    async resume() {
      const camera = tracks.get('camera') as LocalVideoTrack | undefined;
      if (camera && isOn('camera') && !busy.has('camera')) {
        await camera
          .restartTrack()
          .catch((error) => warnBg('camera resume after foreground failed', error));
      }
      settleAll();
    },

    end() {
      isOver = true;
      isIn = false;
      DEVICES.forEach(drop);
    },
  };
};
