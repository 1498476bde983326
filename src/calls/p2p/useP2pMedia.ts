import { useSyncExternalStore } from 'react';

import { useAppStore } from '@/store/hooks';

import { getP2pMediaSnapshot, NO_MEDIA, selectP2pLocalMute, subscribeP2pMedia } from './session';

/** The streams of the call, and whether the user's microphone and camera are on. */
export const useP2pMedia = (callId: string) => {
  const { getState } = useAppStore();
  const ofLink = useSyncExternalStore(subscribeP2pMedia, getP2pMediaSnapshot);
  const mute = () => selectP2pLocalMute(getState());
  const micOn = useSyncExternalStore(subscribeP2pMedia, () => mute().micOn);
  const camOn = useSyncExternalStore(subscribeP2pMedia, () => mute().camOn);
  return { ...(ofLink.callId === callId ? ofLink : NO_MEDIA), micOn, camOn };
};
