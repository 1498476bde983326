import { useDerivedValue } from 'react-native-reanimated';

import { useKeyboardShift } from '@/platform/typing/keyboardMotion';

import type { CaptureSession } from '../captureSession';

/** Where the keyboard has moved the composer, or the panel that stands in its place. */
export const useComposerShift = ({ panelHeight }: CaptureSession) => {
  const keyboardShift = useKeyboardShift();
  return useDerivedValue(() => (panelHeight.get() ? -panelHeight.get() : keyboardShift.get()));
};
