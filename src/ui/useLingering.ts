import { useEffect, useState } from 'react';

/** Stays true for a moment after `isOn` has ended: something may still be fading, or be pressed a second time. */
export const useLingering = (isOn: boolean, ms: number) => {
  const [lingers, setLingers] = useState(isOn);
  if (isOn && !lingers) setLingers(true);
  useEffect(() => {
    if (isOn) return undefined;
    const timer = setTimeout(() => setLingers(false), ms);
    return () => clearTimeout(timer);
  }, [isOn, ms]);
  return isOn || lingers;
};
