import { useEffect, useEffectEvent, useLayoutEffect } from 'react';

import { selectIsInCall } from '@/calls/selectors';
import type { ChatKey } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';
import { type CaptureSession, useTakes } from '@/voice/recording/captureSession';
import { useEndTakeOnSurfaceLoss } from '@/voice/recording/useEndTakeOnSurfaceLoss';

import type { ComposerSend } from '../types';

/** Records for the chat as long as there is a key; without one, a take ends and waits among its attachments. */
export const useRecording = (
  capture: CaptureSession,
  key: ChatKey | undefined,
  onSend: ComposerSend,
) => {
  const { takes } = capture;
  const isInCall = useAppSelector(selectIsInCall);
  const isActive = useTakes(capture, ({ isRecording, isEngaged }) => isRecording || isEngaged);

  /** What has been written meanwhile is for the next message. */
  const send = useEffectEvent(() => void onSend(''));
  useLayoutEffect(() => (key ? takes.show(() => send()) : undefined), [takes, key]);

  useEndTakeOnSurfaceLoss(isActive, () => takes.end('interrupted'));
  useEffect(() => {
    if (isInCall) takes.end('interrupted');
  }, [takes, isInCall]);
};
