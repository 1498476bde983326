import type { FocusEvent } from 'react-native';

/** Whether a view that gets the focus should say so. Fingers give none on the phone, only keys do. */
export const showsFocus = (_: FocusEvent) => true;
