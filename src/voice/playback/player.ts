/** The one player of the app for voice messages and video notes. */
import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';

import { warnBg } from '@/lib/warnBg';
import { createAudioBackend } from '@/platform/clips/audioBackend';
import { createVideoBackend } from '@/platform/clips/videoBackend';
import type { AppStore } from '@/store/types';

import { isSetForPlayback, recoverAudioSession, setPlaybackAudioMode } from '../audioSession';
import { createClipPlayer } from './clipPlayer';
import { followStore } from './followStore';

const player = createClipPlayer({
  createAudio: () => createAudioBackend(warnBg),
  createVideo: () => createVideoBackend(warnBg),
  prepareSound: () => (isSetForPlayback() ? undefined : setPlaybackAudioMode()),
  recoverSound: recoverAudioSession,
  isInView: () => AppState.currentState !== 'background',
});

export { SHRINK_SETTLE_MS } from './clipPlayer';
export const {
  pauseHeldClip,
  toggleClip,
  toggleHeldClip,
  stopClip,
  beginScrub,
  seekHeldClip,
  endScrub,
  time: {
    getLatest: getClipTime,
    subscribeTicks: subscribeClipTicks,
    getPublished: getClipProgress,
    subscribeProgress: subscribeClipProgress,
  },
} = player;

/** Of the held clip, in seconds, a few times a second. */
export const useClipProgress = () => useSyncExternalStore(subscribeClipProgress, getClipProgress);

/** For the one view that shows the video. */
export const getVideoPlayer = () => player.videoBackend().player();
export const subscribeVideoPlayer = (listener: () => void) =>
  player.videoBackend().onPlayerChange(listener);

/** Without a store, nothing plays. Returns how to end it. */
export const attachClipPlayer = (store: AppStore) => {
  player.setStore(store);
  const unfollow = followStore(player, store);
  // A take that ended because the user left the app isn't followed by a clip.
  const listener = AppState.addEventListener('change', (state) => {
    if (state === 'background') player.stayPaused();
  });
  return () => {
    unfollow();
    listener.remove();
    player.stopClip();
    player.setStore(null);
  };
};
