import { useId, useLayoutEffect, useSyncExternalStore } from 'react';

let cameras: readonly string[] = [];
const listeners = new Set<() => void>();

const change = (next: readonly string[]) => {
  cameras = next;
  listeners.forEach((listener) => listener());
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
  return useSyncExternalStore(subscribe, () => cameras.at(-1) === id);
};
