import type { View } from 'react-native';

import type { Rect } from '@/lib/geometry';

/** The browser's `measure` takes no notice of turned lists. */
export const measureView = (view: View | null | undefined, report: (place: Rect) => void) =>
  view?.measureInWindow((x, y, width, height) => report({ x, y, width, height }));
