import { useState } from 'react';

import { DOUBLE_PRESS_MS } from '@/ui/doublePress';
import { type CaptureSession, useTakes } from '@/voice/recording/captureSession';
import { VoiceMicButton } from '@/voice/recording/VoiceMicButton';

/** Less than for a video, where the way up is free. */
const LOCK_TRIGGER = 56;

export function RecordButton({ capture }: { capture: CaptureSession }) {
  const { takes, holdSlide, lockRise, hint } = capture;
  const isRecording = useTakes(capture, (state) => state.isRecording);
  const isLocked = useTakes(capture, (state) => state.isLocked);
  const [shownAt] = useState(() => performance.now());
  const showHow = () => {
    // It has taken the place of the send button, which some press more than once.
    if (performance.now() - shownAt > DOUBLE_PRESS_MS) hint.show('Удерживайте для записи');
  };
  return (
    <VoiceMicButton
      recording={isRecording}
      offset={holdSlide}
      lockOffset={lockRise}
      lockTrigger={LOCK_TRIGGER}
      locked={isLocked}
      onStart={takes.press}
      onRelease={takes.release}
      onLock={takes.lock}
      onStop={() => takes.end('review')}
      onSendNow={() => takes.end('send')}
      onTap={showHow}
      onA11yActivate={takes.activate}
    />
  );
}
