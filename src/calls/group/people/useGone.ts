import { useEffect, useState } from 'react';

import { useStableFunctions } from '@/ui/useStableFunctions';

const GRACE_MS = 4000;
const NOTICE_MS = 4000;

interface GoneInput {
  /** Everybody in the call. */
  cards: readonly { id: string; name: string }[];
  pinnedId: string | null;
  fullscreenId: string | null;
  /** False while the room reconnects: the others only seem to have left then. */
  isSteady: boolean;
  onPinGone: () => void;
  onFullscreenGone: () => void;
}

/** Lets go of a pinned or enlarged participant who has left for good. Returns what to tell the user. */
export const useGone = (input: GoneInput) => {
  const { cards, pinnedId, fullscreenId, isSteady, onPinGone, onFullscreenGone } = input;
  const [notice, setNotice] = useState<string | null>(null);
  const pinned = cards.find(({ id }) => id === pinnedId);
  const [lastName, setLastName] = useState<string>();
  if (pinned && pinned.name !== lastName) setLastName(pinned.name);

  const isPinGone = isSteady && pinnedId !== null && !pinned;
  const isFullscreenGone =
    isSteady && fullscreenId !== null && !cards.some(({ id }) => id === fullscreenId);
  const act = useStableFunctions({
    dropPin: () => {
      setNotice(`${lastName ?? 'Участник'} вышел из звонка — закрепление снято`);
      onPinGone();
    },
    leaveFullscreen: onFullscreenGone,
  });

  useEffect(() => {
    if (!isPinGone) return undefined;
    const timer = setTimeout(act.dropPin, GRACE_MS);
    return () => clearTimeout(timer);
  }, [isPinGone, pinnedId, act]);

  useEffect(() => {
    if (!isFullscreenGone) return undefined;
    const timer = setTimeout(act.leaveFullscreen, GRACE_MS);
    return () => clearTimeout(timer);
  }, [isFullscreenGone, fullscreenId, act]);

  useEffect(() => {
    if (notice === null) return undefined;
    const timer = setTimeout(() => setNotice(null), NOTICE_MS);
    return () => clearTimeout(timer);
  }, [notice]);

  return notice;
};
