import type { Ref } from 'react';
import type { TextInputProps } from 'react-native';

/** In UTF-16 units. */
export interface Selection {
  start: number;
  end: number;
}

export interface TextAreaHandle {
  focus: () => void;
  /** Replaces the text. The field doesn't report what it was told. Browsers can undo only what says so. */
  write: (text: string, selection: Selection, isUndoable?: boolean) => void;
}

export interface TextAreaProps extends Pick<
  TextInputProps,
  | 'accessibilityLabel'
  | 'aria-hidden'
  | 'defaultValue'
  | 'editable'
  | 'id'
  | 'maxFontSizeMultiplier'
  | 'onBlur'
  | 'onFocus'
  | 'placeholder'
  | 'placeholderTextColor'
  | 'selectionColor'
  | 'style'
  | 'tabIndex'
> {
  ref?: Ref<TextAreaHandle>;
  onType: (text: string, selection: Selection) => void;
  onSelect: (selection: Selection) => void;
  /** The return key breaks the line on the phone; in the browser it does that with Shift only. */
  onSubmit: () => void;
  /** The return key submits on the phone, too. */
  submitsOnReturn?: boolean;
}
