import { useEffect, useRef } from 'react';

import { config } from '@/lib/config';
import { createSound } from '@/platform/sound';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { inAppNotifyActions } from './slice';

const SHOWN_MS = 4000;

/** Gives the notice to show. Each one sounds, if the user wants that, and goes away after a while. */
export const useNoticeCycle = () => {
  const dispatch = useAppDispatch();
  const { current, soundEnabled } = useAppSelector(({ inAppNotify }) => inAppNotify);
  const id = current?.id;
  const sound = useRef<ReturnType<typeof createSound>>(null);

  useEffect(() => {
    const created = createSound(config.notificationSoundUrl);
    sound.current = created;
    return () => created.release();
  }, []);

  useEffect(() => {
    if (id === undefined) return;
    if (soundEnabled) sound.current?.play();
    const timer = setTimeout(() => dispatch(inAppNotifyActions.dismiss()), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [id, soundEnabled, dispatch]);

  return current;
};
