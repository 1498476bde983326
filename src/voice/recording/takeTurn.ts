import { releaseOrientationLock } from '@/media/camera/orientationLock';

import { setPlaybackAudioMode } from '../audioSession';

/** Of any chat, or of the camera. */
let lastEnd = Promise.resolve();

/**
 * The phone's sound and screen are set up for one recording at a time: the next one waits until the last has
 * called what it got from here. That may be called twice, and sets the phone up for playing again.
 */
export const takeTurn = async () => {
  const last = lastEnd;
  let pass = () => {};
  lastEnd = new Promise((resolve) => (pass = resolve));
  await last;
  let isOver = false;
  return () => {
    if (isOver) return;
    isOver = true;
    void releaseOrientationLock();
    void setPlaybackAudioMode();
    pass();
  };
};
