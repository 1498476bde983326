import type { ViewProps } from 'react-native';

const isField = (target: EventTarget | null) =>
  target instanceof HTMLTextAreaElement || target instanceof HTMLInputElement;

/** For what surrounds a text field: pressing it leaves the focus in the field. */
export const keepFocus = {
  onMouseDown: (event: MouseEvent) => {
    if (!isField(event.target)) event.preventDefault();
  },
} as ViewProps;
