import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import {
  TextInput,
  type NativeSyntheticEvent,
  type TextInputKeyPressEventData,
  type TextStyle,
} from 'react-native';

import { sameEnds } from '@/platform/sameEnds';

import type { Selection, TextAreaProps } from './TextArea.types';

const selectionOf = ({ selectionStart, selectionEnd }: HTMLTextAreaElement): Selection => ({
  start: selectionStart,
  end: selectionEnd,
});

const isSubmit = (event: KeyboardEvent) =>
  event.key === 'Enter' && !event.shiftKey && !event.isComposing;

/** As messages are drawn. Left to the browser, it would look through a long text with each key. */
const directionOf = (text: string) => {
  const [letter = ''] = /\p{L}/u.exec(text) ?? [];
  return /[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFC]/.test(letter) ? 'rtl' : 'ltr';
};

/** The browser's time for it grows with the square of the lines. */
const MOST_TYPED = 2000;

/** Like the user's keys, so that it can be undone as they can; any other way the browser forgets those, too. */
const typeInstead = (area: HTMLTextAreaElement, text: string) => {
  const { start, end } = sameEnds(area.value, text);
  const typed = text.slice(start, text.length - end);
  if (document.activeElement !== area || typed.length > MOST_TYPED) return;
  area.setSelectionRange(start, area.value.length - end);
  document.execCommand('insertText', false, typed);
};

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
  const isTold = useRef(false);
  const [firstDirection] = useState(() => ({ dir: directionOf(props.defaultValue ?? '') }));

  useImperativeHandle(
    ref,
    () => ({
      focus: () => element()?.focus(),
      write(text, { start, end }, isUndoable) {
        const area = element();
        if (!area) return;
        isTold.current = true;
        if (isUndoable) typeInstead(area, text);
        isTold.current = false;
        if (area.value !== text) area.value = text;
        area.dir = directionOf(text);
        area.setSelectionRange(start, end);
        // Only typing brings the caret into view.
        if (end === text.length) area.scrollTop = area.scrollHeight;
      },
    }),
    [],
  );

  const tellSelection = useEffectEvent(() => {
    if (document.activeElement === element()) onSelect(selectionOf(element()!));
  });
  useEffect(() => {
    // React's own event leaves out what is selected with a finger or a menu.
    const tell = () => tellSelection();
    document.addEventListener('selectionchange', tell);
    return () => document.removeEventListener('selectionchange', tell);
  }, []);

  const submit = (event: NativeSyntheticEvent<TextInputKeyPressEventData>) => {
    if (!isSubmit(event.nativeEvent as unknown as KeyboardEvent)) return;
    event.preventDefault();
    onSubmit();
  };

  return (
    <TextInput
      {...props}
      {...firstDirection}
      ref={field}
      multiline
      numberOfLines={1}
      style={[style, GROWS]}
      onChange={({ nativeEvent }) => {
        if (isTold.current) return;
        element()!.dir = directionOf(nativeEvent.text);
        onType(nativeEvent.text, selectionOf(element()!));
      }}
      onKeyPress={submit}
    />
  );
}

const GROWS = { fieldSizing: 'content' } as TextStyle;
