import type { LayoutChangeEvent, LayoutRectangle } from 'react-native';

/** For `onLayout`. In a browser everything on a screen that another one covers is told to have no size. */
export const whenShown =
  (run: (layout: LayoutRectangle) => void) =>
  ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    if (layout.width > 0) run(layout);
  };
