import { useEffect, useEffectEvent, useRef, useState } from 'react';

import type { ClipBackend, ClipStatus } from '@/platform/clips/clipBackend';
import { useAppSelector, useAppStore } from '@/store/hooks';

import { setPlaybackAudioMode } from '../../audioSession';
import { audioPlaybackActions } from '../../playback/slice';
import { useEndTakeOnSurfaceLoss } from '../useEndTakeOnSurfaceLoss';

/** Players report a place that a handle has chosen as a little before it. */
const NEARLY = 0.05;

interface TakePlayerOptions<Backend extends ClipBackend> {
  /** Each review has its own: another chat's may wait below. */
  createBackend: () => Backend;
  /** In seconds: what is left of the take. Only that is played, and then the player returns to its beginning. */
  getWindow: () => { start: number; end: number };
  onStatus: (status: ClipStatus) => void;
}

/** Plays a take under review, which no list of clips knows, and is silent while anything else sounds. */
export const useTakePlayer = <Backend extends ClipBackend>(
  uri: string,
  { createBackend, getWindow, onStatus }: TakePlayerOptions<Backend>,
) => {
  const [backend] = useState(createBackend);
  const { dispatch, getState } = useAppStore();
  const [playing, setPlaying] = useState(false);
  const isFree = useAppSelector(
    ({ audioPlayback: { playingUri, recording } }) => playingUri === uri && !recording,
  );
  const time = useRef({ currentTime: 0, duration: 0 });
  /** Ends a start that waits for the phone's sound. */
  const wish = useRef(0);

  const seekTo = (seconds: number) => {
    time.current = { ...time.current, currentTime: seconds };
    backend.seekTo(seconds);
  };

  const follow = useEffectEvent((status: ClipStatus) => {
    time.current = status;
    setPlaying(status.playing);
    onStatus(status);
    const { start, end } = getWindow();
    if (!status.didJustFinish && !(status.playing && status.currentTime >= end)) return;
    backend.pause();
    seekTo(start);
  });
  useEffect(() => {
    backend.onStatus((status) => follow(status));
    backend.load(uri, { title: '' });
    return () => {
      wish.current += 1;
      backend.onStatus(() => {});
      backend.end();
      // A notice sounds aloud on a silenced phone as long as something seems to play.
      if (getState().audioPlayback.playingUri === uri) {
        dispatch(audioPlaybackActions.setPlaying(null));
      }
    };
  }, [uri, backend, dispatch, getState]);

  const pause = () => {
    wish.current += 1;
    backend.pause();
  };
  const silence = useEffectEvent(pause);
  useEffect(() => {
    if (!isFree) silence();
  }, [isFree]);
  useEndTakeOnSurfaceLoss(playing, pause);

  return {
    backend,
    playing,
    pause,
    seekTo,
    async play() {
      const own = ++wish.current;
      const { start, end } = getWindow();
      const { currentTime, duration } = time.current;
      const last = Math.min(end, duration || Infinity) - NEARLY;
      if (currentTime < start || currentTime >= last) seekTo(start);
      dispatch(audioPlaybackActions.setPlaying(uri));
      await setPlaybackAudioMode();
      if (own === wish.current) backend.play();
    },
  };
};
