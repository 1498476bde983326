import type { Rect } from '@/lib/geometry';
import { useKeyboardHeight } from '@/platform/typing/keyboard';
import { useWindowSize } from '@/platform/windowSize';

/** The part of the window that the keyboard leaves free. */
export function useVisualViewport(): Rect {
  const { width, height } = useWindowSize();
  const keyboard = useKeyboardHeight();
  return { x: 0, y: 0, width, height: Math.max(0, height - keyboard) };
}
