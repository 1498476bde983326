import { useEffect, useState } from 'react';
import { AccessibilityInfo } from 'react-native';

import { warnBg } from '@/lib/warnBg';

/** Whether the screen is being read aloud. */
export function useScreenReader() {
  const [isOn, setOn] = useState(false);
  useEffect(() => {
    const subscription = AccessibilityInfo.addEventListener('screenReaderChanged', setOn);
    AccessibilityInfo.isScreenReaderEnabled().then(setOn, (error) =>
      warnBg('screen-reader query failed', error),
    );
    return () => subscription.remove();
  }, []);
  return isOn;
}
