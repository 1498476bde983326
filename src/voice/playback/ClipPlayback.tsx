import { use, useEffect } from 'react';

import { useAppStore } from '@/store/hooks';
import { OutOfSightContext } from '@/ui/useIsInForeground';

import { attachClipPlayer, pauseHeldClip } from './player';
import { audioPlaybackActions } from './slice';

/** Lets clips play for as long as the app runs, whatever screen shows. */
export function ClipPlayback() {
  const store = useAppStore();
  const isOutOfSight = use(OutOfSightContext);
  useEffect(() => attachClipPlayer(store), [store]);
  // They would sound into a call.
  useEffect(() => {
    if (!isOutOfSight) return;
    pauseHeldClip();
    // A take under review, too.
    store.dispatch(audioPlaybackActions.setPlaying(null));
  }, [store, isOutOfSight]);
  return null;
}
