import { useEffect } from 'react';

import { warnBg } from '@/lib/warnBg';
import { setScreenOffByProximity } from '@/platform/calls/proximity';

import type { CallMedia } from '../types';
import { proximityScreenOff } from './rules';

/** For the media views: they are there only while the call is active. */
export const useProximityScreenOff = (speakerOn: boolean, media: CallMedia) => {
  const isOn = proximityScreenOff('active', speakerOn, media);
  useEffect(() => {
    if (!isOn) return;
    setProximityScreenOff(true);
    return () => setProximityScreenOff(false);
  }, [isOn]);
};

/** Without the sensor the call goes on all the same. */
const setProximityScreenOff = (isOn: boolean) => {
  try {
    setScreenOffByProximity(isOn);
  } catch (error) {
    warnBg('setProximityScreenOff', error);
  }
};
