import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';

/** Whoever comes back by a tapped notification only passes what was open before, which then counts as unseen. */
export const PASSING_MS = 500;

const subscribe = (onChange: () => void) => {
  const listener = AppState.addEventListener('change', onChange);
  return () => listener.remove();
};

const isInForeground = () => AppState.currentState === 'active';

export const useIsInForeground = () =>
  useSyncExternalStore(subscribe, isInForeground, isInForeground);
