import type { ViewProps } from 'react-native';

/** For what surrounds a text field: pressing it leaves the focus in the field. The phone does that by itself. */
export const keepFocus: ViewProps = {};
