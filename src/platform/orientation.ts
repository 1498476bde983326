import {
  getOrientationAsync,
  lockAsync,
  Orientation,
  OrientationLock,
} from 'expo-screen-orientation';

const LOCKS: Partial<Record<Orientation, OrientationLock>> = {
  [Orientation.PORTRAIT_UP]: OrientationLock.PORTRAIT_UP,
  [Orientation.PORTRAIT_DOWN]: OrientationLock.PORTRAIT_DOWN,
  [Orientation.LANDSCAPE_LEFT]: OrientationLock.LANDSCAPE_LEFT,
  [Orientation.LANDSCAPE_RIGHT]: OrientationLock.LANDSCAPE_RIGHT,
};

/** The lock that keeps the screen as it is; nothing when the system doesn't know how it stands. */
export const currentOrientation = async () => LOCKS[await getOrientationAsync()];

export const lockOrientation = (lock: OrientationLock) => lockAsync(lock);

/** The screen turns again as the app's manifest has it. */
export const restoreDeclaredPolicy = () => lockAsync(OrientationLock.DEFAULT);
