import { useId, useLayoutEffect, useSyncExternalStore } from 'react';

let cameras: readonly string[] = [];
let isLent = false;
const listeners = new Set<() => void>();
const tell = () => listeners.forEach((listener) => listener());

const change = (next: readonly string[]) => {
  cameras = next;
  tell();
};

const subscribe = (listener: () => void) => {
  listeners.add(listener);
  return () => void listeners.delete(listener);
};

/**
 * A phone has one camera session: a view that lets go of the camera takes it from every other, too. So only
 * the view that came last holds it, and the one below gets it back.
 */
export const useIsNewestCamera = () => {
  const id = useId();
  useLayoutEffect(() => {
    change([...cameras, id]);
    return () => change(cameras.filter((other) => other !== id));
  }, [id]);
  return useSyncExternalStore(subscribe, () => !isLent && cameras.at(-1) === id);
};

/**
 * A call opens the camera by itself: until it gives it back, no view has it. Tells whether one had it, which needs
 * a moment to let go.
 */
export const lendCamera = (isOn: boolean) => {
  isLent = isOn;
  tell();
  return cameras.length > 0;
};

export const isCameraLent = () => isLent;
export const useIsCameraLent = () => useSyncExternalStore(subscribe, isCameraLent);
