import { useIsFocused } from 'expo-router';
import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';

const subscribe = (onChange: () => void) => {
  const listener = AppState.addEventListener('change', onChange);
  return () => listener.remove();
};

const isInForeground = () => AppState.currentState === 'active';

/** Whether the user can see the screen that calls it: no other one covers it, and the app is in front. */
export const useIsWatched = () => {
  const isFocused = useIsFocused();
  return useSyncExternalStore(subscribe, isInForeground, isInForeground) && isFocused;
};
