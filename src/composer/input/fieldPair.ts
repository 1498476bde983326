import type { TextAreaHandle } from '@/platform/typing/TextArea.types';

import type { Field } from '../text/editor';

/**
 * One field to write in, and an empty one that waits to take over after a send: a keyboard may put the word
 * that it was still completing back into the field that held it. `onTurn` gets the number of the new one.
 */
export const createFieldPair = (onTurn: (turn: number) => void) => {
  const handles = new Map<number, TextAreaHandle>();
  let active = 0;
  const focus = () => handles.get(active)?.focus();
  const field: Field = {
    focus,
    write: (...told) => handles.get(active)?.write(...told),
    renew(withFocus) {
      active += 1;
      // Before the old one goes, or the keyboard would close and open again.
      if (withFocus) focus();
      onTurn(active);
    },
  };
  return {
    field,
    isActive: (turn: number) => turn === active,
    hold(turn: number, handle: TextAreaHandle) {
      handles.set(turn, handle);
      return () => void handles.delete(turn);
    },
  };
};

export type FieldPair = ReturnType<typeof createFieldPair>;
