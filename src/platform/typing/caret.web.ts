import type { TextInput, TextInputChangeEvent } from 'react-native';

/** Where the caret stands after a change. */
export const caretAfter = ({ nativeEvent }: TextInputChangeEvent) =>
  (nativeEvent as unknown as { target: HTMLInputElement }).target.selectionEnd ??
  nativeEvent.text.length;

export const placeCaret = (field: TextInput | null, position: number) =>
  // React may put the field's text back after the event, which moves the caret to its end.
  queueMicrotask(() =>
    (field as unknown as HTMLInputElement | null)?.setSelectionRange(position, position),
  );
