import { useState } from 'react';

import { DOUBLE_PRESS_MS } from '@/ui/doublePress';
import { type CaptureSession, useTakes } from '@/voice/recording/captureSession';
import { VoiceMicButton } from '@/voice/recording/VoiceMicButton';

/** A voice message locks sooner than a video note, over which there is room for the finger. */
const VOICE_LOCK_TRIGGER = 56;

export function RecordButton({ capture }: { capture: CaptureSession }) {
  const { takes, holdSlide, lockRise } = capture;
  const mode = useTakes(capture, (state) => state.mode);
  const isRecording = useTakes(capture, (state) => state.isRecording);
  const isLocked = useTakes(capture, (state) => state.isLocked);
  const [shownAt] = useState(() => performance.now());
  const changeMode = () => {
    // It has taken the place of the send button, which some press more than once.
    if (performance.now() - shownAt > DOUBLE_PRESS_MS) capture.toggleMode();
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
