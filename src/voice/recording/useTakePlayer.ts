import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { warnBg } from '@/lib/warnBg';
import { createAudioBackend } from '@/platform/clips/audioBackend';
import type { ClipBackend, ClipStatus } from '@/platform/clips/clipBackend';
import { useAppSelector, useAppStore } from '@/store/hooks';

import { setPlaybackAudioMode } from '../audioSession';
import { useEndTakeOnSurfaceLoss } from './useEndTakeOnSurfaceLoss';
import { audioPlaybackActions } from '../playback/slice';

const REPORT_MS = 100;

let player: ClipBackend | undefined;
const getPlayer = () => (player ??= createAudioBackend(warnBg, REPORT_MS));

/**
 * Plays a take under review, which no list of clips knows, and is silent while anything else sounds. At the
 * end of what is left of the take it returns to its beginning, both in seconds.
 */
export const useTakePlayer = (uri: string, getWindow: () => { start: number; end: number }) => {
  const { dispatch, getState } = useAppStore();
  const [time, setTime] = useState({ currentTime: 0, duration: 0, playing: false });
  const isFree = useAppSelector(
    ({ audioPlayback: { playingUri, recording } }) => playingUri === uri && !recording,
  );
  /** Ends a start that waits for the phone's sound. */
  const wish = useRef(0);

  const follow = useEffectEvent((status: ClipStatus) => {
    setTime(status);
    const { playing, currentTime, didJustFinish } = status;
    const { start, end } = getWindow();
    if (!didJustFinish && !(playing && currentTime >= end)) return;
    getPlayer().pause();
    getPlayer().seekTo(start);
  });
  useEffect(() => {
    const opened = getPlayer();
    opened.onStatus((status) => follow(status));
    opened.load(uri, { title: '' });
    return () => {
      wish.current += 1;
      opened.onStatus(() => {});
      opened.release();
      // A notice sounds aloud on a silenced phone as long as something seems to play.
      if (getState().audioPlayback.playingUri === uri) {
        dispatch(audioPlaybackActions.setPlaying(null));
      }
    };
  }, [uri, dispatch, getState]);

  const pause = () => {
    wish.current += 1;
    getPlayer().pause();
  };
  const silence = useEffectEvent(pause);
  useEffect(() => {
    if (!isFree) silence();
  }, [isFree]);
  useEndTakeOnSurfaceLoss(time.playing, pause);

  return {
    ...time,
    pause,
    seekTo: (seconds: number) => getPlayer().seekTo(seconds),
    async play() {
      const own = ++wish.current;
      dispatch(audioPlaybackActions.setPlaying(uri));
      await setPlaybackAudioMode();
      if (own === wish.current) getPlayer().play();
    },
  };
};
