import { useIsFocused } from 'expo-router';

import { useIsInForeground } from '@/ui/useIsInForeground';

/** Whether the user can see the screen that calls it: no other one covers it, and the app is in front. */
export const useIsWatched = () => {
  const isFocused = useIsFocused();
  return useIsInForeground() && isFocused;
};
