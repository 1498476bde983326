import { useImperativeHandle, useRef } from 'react';
import {
  TextInput,
  type NativeSyntheticEvent,
  type TextInputKeyPressEventData,
  type TextStyle,
} from 'react-native';

import type { Selection, TextAreaProps } from './TextArea.types';

const selectionOf = ({ selectionStart, selectionEnd }: HTMLTextAreaElement): Selection => ({
  start: selectionStart,
  end: selectionEnd,
});

const isSubmit = (event: KeyboardEvent) =>
  event.key === 'Enter' && !event.shiftKey && !event.isComposing;

/** A field of several lines that grows with its text and keeps it by itself. */
export function TextArea({
  ref,
  style,
  onType,
  onSelect,
  onSubmit,
  submitsOnReturn: _,
  ...props
}: TextAreaProps) {
  const field = useRef<TextInput>(null);
  const element = () => field.current as unknown as HTMLTextAreaElement | null;

  useImperativeHandle(
    ref,
    () => ({
      focus: () => element()?.focus(),
      write(text, { start, end }) {
        const area = element();
        if (!area) return;
        area.value = text;
        area.setSelectionRange(start, end);
        // Only typing brings the caret into view.
        if (end === text.length) area.scrollTop = area.scrollHeight;
      },
    }),
    [],
  );

  const submit = (event: NativeSyntheticEvent<TextInputKeyPressEventData>) => {
    if (!isSubmit(event.nativeEvent as unknown as KeyboardEvent)) return;
    event.preventDefault();
    onSubmit();
  };

  return (
    <TextInput
      {...props}
      {...LEFT_TO_RIGHT}
      ref={field}
      multiline
      numberOfLines={1}
      style={[style, GROWS]}
      onChange={({ nativeEvent }) => onType(nativeEvent.text, selectionOf(element()!))}
      onSelectionChange={({ nativeEvent }) => onSelect(nativeEvent.selection)}
      onKeyPress={submit}
    />
  );
}

/** Else the browser looks through a long text with each key for where its lines begin. */
const LEFT_TO_RIGHT = { dir: 'ltr' };
const GROWS = { fieldSizing: 'content' } as TextStyle;
