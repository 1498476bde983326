import type { TextInput, TextInputChangeEvent } from 'react-native';

/** Where the caret stands after a change; the types leave out what the phone sends. */
export const caretAfter = ({ nativeEvent }: TextInputChangeEvent) =>
  (nativeEvent as { selection?: { end: number } }).selection?.end ?? nativeEvent.text.length;

export const placeCaret = (field: TextInput | null, position: number) =>
  field?.setSelection(position, position);
