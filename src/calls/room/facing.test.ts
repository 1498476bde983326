import type { LocalParticipant, VideoCaptureOptions } from 'livekit-client';

import { getTrackFacing, switchCamera } from './facing';

test('a camera that can’t be turned round goes on as before', async () => {
  const opened: unknown[] = [];
  const track = {
    // As on a phone: it acts on a camera that is open, and the attempt has closed it.
    mediaStreamTrack: { _switchCamera: () => {} },
    async restartTrack({ facingMode }: VideoCaptureOptions) {
      opened.push(facingMode);
      if (facingMode === 'environment') throw new Error('in use');
    },
  };
  const participant = { getTrackPublication: () => ({ track }) };
  await switchCamera(participant as unknown as LocalParticipant);
  expect([opened, getTrackFacing(track)]).toEqual([['environment', 'user'], 'user']);
});
