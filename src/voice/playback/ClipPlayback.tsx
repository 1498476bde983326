import { useEffect } from 'react';

import { useAppStore } from '@/store/hooks';

import { attachClipPlayer } from './player';

/** Lets clips play for as long as the app runs, whatever screen shows. */
export function ClipPlayback() {
  const store = useAppStore();
  useEffect(() => attachClipPlayer(store), [store]);
  return null;
}
