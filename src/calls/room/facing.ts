/** Which way the local camera looks, and turning it round. */
import type { LocalParticipant, LocalVideoTrack, Track } from 'livekit-client';

import { createListeners } from '@/lib/listeners';
import { warnBg } from '@/lib/warnBg';

export type CameraFacing = 'user' | 'environment';

const facings = new WeakMap<object, CameraFacing>();
const { subscribe, tell } = createListeners();

export const getTrackFacing = (track: object | null | undefined): CameraFacing =>
  (track && facings.get(track)) ?? 'user';

export const onCameraFacingChanged = subscribe;

const record = (track: object, facing: CameraFacing) => {
  facings.set(track, facing);
  tell();
};

type NativeTrack = MediaStreamTrack & { _switchCamera?: () => void };

/** The record changes at once, so that the mirroring follows without a wait. */
export const switchCamera = async (participant: LocalParticipant) => {
  const source: Track.Source = 'camera' as Track.Source;
  const track = participant.getTrackPublication(source)?.track as LocalVideoTrack | undefined;
  if (!track) return;
  const previous = getTrackFacing(track);
  const next = previous === 'environment' ? 'user' : 'environment';
  record(track, next);
  try {
    await track.restartTrack({ facingMode: next, resolution: CAMERA_SIZE });
  } catch (error) {
    const native = track.mediaStreamTrack as NativeTrack;
    if (native._switchCamera) return native._switchCamera();
    record(track, previous);
    warnBg('camera flip failed', error);
  }
};

/** A restart forgets the size that the track was captured in. */
const CAMERA_SIZE = { width: 1280, height: 720, frameRate: 30 };
