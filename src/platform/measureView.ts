import type { View } from 'react-native';

import type { Rect } from '@/lib/geometry';

/**
 * Tells where a view stands, in the coordinates that touches come in. React Native's `measureInWindow`
 * counts from below the status bar, although the app is drawn behind it.
 */
export const measureView = (view: View | null | undefined, report: (place: Rect) => void) =>
  view?.measure((_x, _y, width, height, x, y) => report({ x, y, width, height }));
