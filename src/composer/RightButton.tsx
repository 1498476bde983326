/*
 * Chooses between recording, sending and no button at all, from the editor's text, the send facts
 * and the state of the capture session.
 */
import { type CaptureSession, useTakes } from '@/voice/recording/captureSession';

import { RecordButton } from './recording/RecordButton';
import { sendState } from './sending/rules';
import { SendButton, type SendButtonProps } from './sending/SendButton';
import { useComposed } from './text/editor';

interface RightButtonProps extends SendButtonProps {
  capture: CaptureSession;
  canRecord: boolean;
}

/** Records while there is nothing to send. It stays under the finger that records, whatever is written then. */
export function RightButton({ capture, canRecord, ...props }: RightButtonProps) {
  const { editor, facts } = props;
  const canSend = useComposed(editor, ({ text }) => sendState(text, facts).isShown);
  const isReviewing = useTakes(capture, ({ review }) => review !== null);
  const isRecording = useTakes(
    capture,
    (state) => state.isRecording || state.isEngaged || state.isHeld,
  );
  if (isReviewing) return null;
  // Recording is checked before sending: with text written during a take, `canSend` is true, yet
  // the record button stays mounted until the take is let go.
  if (canRecord && (isRecording || !canSend)) return <RecordButton capture={capture} />;
  // If neither recording nor sending is possible, nothing is drawn.
  return canSend && <SendButton {...props} />;
}
