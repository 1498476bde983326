import { useEffect } from 'react';

import { setInCall } from '@/voice/audioSession';

/** A call sets up the phone's sound by itself. What else plays or records in the app waits until it is over. */
export const useSoundDuringCall = (isOn: boolean) => {
  useEffect(() => {
    if (!isOn) return;
    void setInCall(true);
    return () => void setInCall(false);
  }, [isOn]);
};
