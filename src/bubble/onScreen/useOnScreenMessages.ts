/*
 * Gives the calling component one registry and marks it as shown while its screen has focus.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';

import { createOnScreenMessages, type OnScreenMessages } from './registry';

/** The registry of the screen that calls it. */
export const useOnScreenMessages = (): OnScreenMessages => {
  // Passed uncalled, so that later renders keep the first registry.
  const [registry] = useState(createOnScreenMessages);
  useFocusEffect(
    useCallback(() => {
      registry.setShown(true);
      // Runs on blur as well as on unmount.
      return () => registry.setShown(false);
    }, [registry]),
  );
  return registry;
};
