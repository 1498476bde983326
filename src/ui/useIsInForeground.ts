import { createContext, use, useSyncExternalStore } from 'react';
import { AppState } from 'react-native';

/** Whoever comes back by a tapped notification only passes what was open before, which then counts as unseen. */
export const PASSING_MS = 500;

/** True for everything within while something else takes the whole app's place, as a call does. */
export const OutOfSightContext = createContext(false);

const subscribe = (onChange: () => void) => {
  const listener = AppState.addEventListener('change', onChange);
  return () => listener.remove();
};

const isInForeground = () => AppState.currentState === 'active';

/** Whether the user can see what calls it, unless another screen covers it. */
export const useIsInForeground = () => {
  const isOutOfSight = use(OutOfSightContext);
  return useSyncExternalStore(subscribe, isInForeground, isInForeground) && !isOutOfSight;
};
