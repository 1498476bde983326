import { useEffect, useRef } from 'react';

import { DOUBLE_PRESS_MS } from '@/ui/doublePress';
import { type CaptureSession, useTakes } from '@/voice/recording/captureSession';
import { VoiceMicButton } from '@/voice/recording/VoiceMicButton';

/** The impatient send with three presses, and the last must not change what is recorded next. */
const REST_MS = 1.5 * DOUBLE_PRESS_MS;

/** A voice message locks sooner than a video note, over which there is room for the finger. */
const VOICE_LOCK_TRIGGER = 56;

export function RecordButton({ capture }: { capture: CaptureSession }) {
  const { takes, holdSlide, lockRise } = capture;
  const mode = useTakes(capture, (state) => state.mode);
  const isRecording = useTakes(capture, (state) => state.isRecording);
  const isLocked = useTakes(capture, (state) => state.isLocked);
  /** Since then it no longer sends. */
  const idleSince = useRef(0);
  useEffect(() => {
    idleSince.current = performance.now();
  }, [isRecording]);
  const changeMode = () => {
    if (performance.now() - idleSince.current > REST_MS) capture.toggleMode();
  };
  return (
    <VoiceMicButton
      mode={mode}
      recording={isRecording}
      offset={holdSlide}
      lockOffset={lockRise}
      lockTrigger={mode === 'voice' ? VOICE_LOCK_TRIGGER : undefined}
      locked={isLocked}
      onStart={takes.press}
      onRelease={takes.release}
      onLock={takes.lock}
      onStop={() => takes.end('review')}
      onSendNow={() => takes.end('send')}
      onModeToggle={changeMode}
      onA11yActivate={takes.activate}
    />
  );
}
