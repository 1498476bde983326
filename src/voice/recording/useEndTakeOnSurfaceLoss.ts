import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { AppState } from 'react-native';

/** While `isActive`, calls `end` when the app goes to the background or another screen covers this one. */
export const useEndTakeOnSurfaceLoss = (isActive: boolean, end: () => void) => {
  const isFocused = useIsFocused();
  const [isInFront, setInFront] = useState(AppState.currentState !== 'background');
  const isLost = isActive && !(isInFront && isFocused);
  const endNow = useEffectEvent(() => {
    if (isActive) end();
  });

  useEffect(() => {
    const listener = AppState.addEventListener('change', (state) => {
      setInFront(state !== 'background');
      // The app may be back before anything is drawn.
      if (state === 'background') endNow();
    });
    return () => listener.remove();
  }, []);
  useEffect(() => {
    if (isLost) endNow();
  }, [isLost]);
};
