import { useEffect, useEffectEvent } from 'react';

import { warnBg } from '@/lib/warnBg';
import { useIsWatched } from '@/navigation/useIsWatched';
import type { ChatKey } from '@/store/chatKey';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { audioPlaybackActions } from '@/voice/playback/slice';

/** Answers the voice player's wish to show the message of its clip. A screen that is covered leaves it to another one. */
export const useVoiceJump = (
  key: ChatKey,
  isReady: boolean,
  jump: (messageId: number) => boolean,
) => {
  const dispatch = useAppDispatch();
  const wanted = useAppSelector(({ audioPlayback: { jumpRequest } }) =>
    jumpRequest?.chatKey === key ? jumpRequest : null,
  );
  const canJump = useIsWatched() && isReady;
  const jumpNow = useEffectEvent(jump);

  useEffect(() => {
    if (!wanted || !canJump) return;
    if (!jumpNow(wanted.messageId)) warnBg('voiceBar.jump', 'The message is not loaded');
    dispatch(audioPlaybackActions.requestJump(null));
  }, [wanted, canJump, dispatch]);
};
