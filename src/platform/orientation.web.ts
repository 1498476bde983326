import type { OrientationLock } from 'expo-screen-orientation';

/** Nothing: a page can't hold a browser's window as it is. */
export const currentOrientation = async (): Promise<OrientationLock | undefined> => undefined;

export const lockOrientation = async (_lock: OrientationLock) => {};

export const restoreDeclaredPolicy = async () => {};
