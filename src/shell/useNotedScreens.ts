import { router } from 'expo-router';
import { useEffect } from 'react';

/**
 * The router notes which screens are there only when something changes. Without this first change
 * `router.canDismiss` is wrong, and a browser's way back to where the app began builds all screens anew.
 */
export const useNotedScreens = () =>
  useEffect(() => {
    // The router itself is ready only after everything that it holds.
    const timer = setTimeout(() => router.setParams({}));
    return () => clearTimeout(timer);
  }, []);
