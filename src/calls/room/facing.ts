/** Which way the local camera looks, and turning it round. */
import type { LocalParticipant, LocalVideoTrack, Track, VideoCaptureOptions } from 'livekit-client';

import { createListeners } from '@/lib/listeners';
import { warnBg } from '@/lib/warnBg';

import type { CameraFacing } from '../types';

const facings = new WeakMap<object, CameraFacing>();
const { subscribe, tell } = createListeners();

export const getTrackFacing = (track: object | null | undefined): CameraFacing =>
  (track && facings.get(track)) ?? 'user';

export const onCameraFacingChanged = subscribe;

export const noteTrackFacing = (track: object, facing: CameraFacing) => {
  facings.set(track, facing);
  tell();
};

const CAMERA_SIZE = { width: 1280, height: 720, frameRate: 30 };

/** Whoever asks for a direction has to name the size, too. */
export const captureFacing = (facingMode: CameraFacing): VideoCaptureOptions => ({
  facingMode,
  resolution: CAMERA_SIZE,
});

/** The record changes at once, so that the mirroring follows without a wait. */
export const switchCamera = async (participant: LocalParticipant) => {
  const publication = participant.getTrackPublication('camera' as Track.Source);
  const track = publication?.track as LocalVideoTrack | undefined;
  if (!track || track.isMuted) return;
  const previous = getTrackFacing(track);
  const next = previous === 'environment' ? 'user' : 'environment';
  noteTrackFacing(track, next);
  try {
    await track.restartTrack(captureFacing(next));
  } catch (error) {
    noteTrackFacing(track, previous);
    warnBg('camera flip failed', error);
    // The attempt has closed the camera.
    await track.restartTrack(captureFacing(previous)).catch((e) => warnBg('camera lost', e));
  }
};
