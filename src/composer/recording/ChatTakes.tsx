import { useEffect, useEffectEvent, useLayoutEffect } from 'react';

import { selectIsInCall } from '@/calls/selectors';
import type { ChatKey } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';
import { useIsCovered } from '@/ui/layout/Covered';
import { type CaptureSession, useTakes } from '@/voice/recording/captureSession';
import { useEndTakeOnSurfaceLoss } from '@/voice/recording/useEndTakeOnSurfaceLoss';

import type { ComposerSend } from '../types';

interface ChatTakesProps {
  capture: CaptureSession;
  /** Without one, a take ends and waits among the attachments of its chat. */
  chatKey: ChatKey | undefined;
  onSend: ComposerSend;
}

/** Sends what is recorded, and ends what nobody sees. On its own, since nothing of it is drawn. */
export function ChatTakes({ capture, chatKey, onSend }: ChatTakesProps) {
  const { takes } = capture;
  // One that only rings may be declined, and then the take goes on.
  const isCalling = useAppSelector(
    (state) => selectIsInCall(state) || state.calls.joinPreview !== null,
  );
  const isActive = useTakes(capture, ({ isRecording, isEngaged }) => isRecording || isEngaged);
  const isLocked = useTakes(capture, (state) => state.isLocked);
  const isOutOfSight = useIsCovered() && isLocked;

  /** What has been written meanwhile is for the next message. */
  const send = useEffectEvent(() => void onSend(''));
  useLayoutEffect(() => (chatKey ? takes.show(() => send()) : undefined), [takes, chatKey]);

  useEndTakeOnSurfaceLoss(isActive, () => takes.end('interrupted'));
  useEffect(() => {
    if (isCalling || isOutOfSight) takes.end('interrupted');
  }, [takes, isCalling, isOutOfSight]);
  return null;
}
