import { useImperativeHandle, useRef, useState } from 'react';
import { TextInput, type TextInputChangeEvent } from 'react-native';

import type { Selection, TextAreaProps } from './TextArea.types';

/** The types leave out what the phone sends. */
const selectionOf = ({ nativeEvent }: TextInputChangeEvent): Selection =>
  (nativeEvent as { selection?: Selection }).selection ?? {
    start: nativeEvent.text.length,
    end: nativeEvent.text.length,
  };

const SUBMITS = { returnKeyType: 'send', submitBehavior: 'submit' } as const;

/** A field of several lines that grows with its text and keeps it by itself. */
export function TextArea({
  ref,
  defaultValue = '',
  onType,
  onSelect,
  onSubmit,
  submitsOnReturn = false,
  ...props
}: TextAreaProps) {
  const field = useRef<TextInput>(null);
  const [text, setText] = useState(defaultValue);
  /** Only until the field reports its own: told at each key where it is, the caret would jump. */
  const [selection, setSelection] = useState<Selection>();

  useImperativeHandle(
    ref,
    () => ({
      focus: () => field.current?.focus(),
      write(next, nextSelection) {
        setText(next);
        setSelection(nextSelection);
      },
    }),
    [],
  );

  return (
    <TextInput
      {...props}
      ref={field}
      multiline
      {...(submitsOnReturn && { ...SUBMITS, onSubmitEditing: onSubmit })}
      value={text}
      selection={selection}
      onChange={(event) => {
        setText(event.nativeEvent.text);
        setSelection(undefined);
        onType(event.nativeEvent.text, selectionOf(event));
      }}
      onSelectionChange={({ nativeEvent }) => {
        setSelection(undefined);
        onSelect(nativeEvent.selection);
      }}
    />
  );
}
