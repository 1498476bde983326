import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';

const subscribe = (onChange: () => void) => {
  const listener = AppState.addEventListener('change', onChange);
  return () => listener.remove();
};

const isInForeground = () => AppState.currentState === 'active';

export const useIsInForeground = () =>
  useSyncExternalStore(subscribe, isInForeground, isInForeground);
