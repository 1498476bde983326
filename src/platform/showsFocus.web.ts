import type { FocusEvent } from 'react-native';

/** A mouse gives the focus, too, but knows where it is. */
export const showsFocus = ({ target }: FocusEvent) =>
  (target as unknown as Element).matches(':focus-visible');
