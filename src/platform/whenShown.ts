import type { LayoutChangeEvent, LayoutRectangle, ScrollViewProps } from 'react-native';

/** For `onLayout`. In a browser everything on a screen that another one covers is told to have no size. */
export const whenShown =
  (run: (layout: LayoutRectangle) => void) =>
  ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    if (layout.width > 0) run(layout);
  };

/**
 * For a browser's `onScroll`. It tells of a scroll's end a little later, and what another screen has covered by then
 * would seem to be at the top.
 */
export const whileShown =
  (run: ScrollViewProps['onScroll']): ScrollViewProps['onScroll'] =>
  (event) => {
    if (event.nativeEvent.layoutMeasurement.height > 0) run?.(event);
  };
