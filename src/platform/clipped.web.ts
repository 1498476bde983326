import type { ViewStyle } from 'react-native';

/** What is merely hidden a browser scrolls to when it gets the focus, and nobody can scroll back. */
export const clipped = { overflow: 'clip' } as unknown as Pick<ViewStyle, 'overflow'>;
