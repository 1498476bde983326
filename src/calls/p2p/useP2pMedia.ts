import { useSyncExternalStore } from 'react';

import { getP2pMediaSnapshot, NO_MEDIA, subscribeP2pMedia } from './session';

/** The streams of the call. Whether microphone and camera are on says the call's `ownMedia`. */
export const useP2pMedia = (callId: string) => {
  const media = useSyncExternalStore(subscribeP2pMedia, getP2pMediaSnapshot);
  return media.callId === callId ? media : NO_MEDIA;
};
