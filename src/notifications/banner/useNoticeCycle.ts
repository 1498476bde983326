import { useEffect, useRef } from 'react';

import { config } from '@/lib/config';
import { createSound } from '@/platform/sound/shortSound';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import type { AppThunk } from '@/store/types';
import { startNotice } from '@/voice/audioSession';

import { inAppNotifyActions } from './slice';

const SHOWN_MS = 4000;

type Sound = ReturnType<typeof createSound>;

/** Joins in with what the user plays, but would be heard in what they record. */
const ring =
  (sound: Sound): AppThunk<Promise<void>> =>
  async (_dispatch, getState) => {
    const playback = () => getState().audioPlayback;
    const start = async () => {
      if (!playback().recording) await sound.play();
    };
    await (playback().playingUri ? start() : startNotice(start));
  };

/** Gives the notice to show. Each one sounds, if the user wants that, and goes away after a while. */
export const useNoticeCycle = () => {
  const dispatch = useAppDispatch();
  const { current, soundEnabled } = useAppSelector(({ inAppNotify }) => inAppNotify);
  const id = current?.id;
  const sound = useRef<Sound>(null);

  useEffect(() => {
    const created = createSound(config.notificationSoundUrl);
    sound.current = created;
    return () => created.release();
  }, []);

  useEffect(() => {
    if (id === undefined) return;
    if (soundEnabled && sound.current) void dispatch(ring(sound.current));
    const timer = setTimeout(() => dispatch(inAppNotifyActions.dismiss()), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [id, soundEnabled, dispatch]);

  return current;
};
