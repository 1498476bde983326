import { useEffect, useState } from 'react';
import { AccessibilityInfo } from 'react-native';

/** Whether the screen is being read aloud. As long as nobody can tell, it isn't. */
export function useScreenReader() {
  const [isOn, setOn] = useState(false);
  useEffect(() => {
    const subscription = AccessibilityInfo.addEventListener('screenReaderChanged', setOn);
    AccessibilityInfo.isScreenReaderEnabled().then(setOn, () => {});
    return () => subscription.remove();
  }, []);
  return isOn;
}
