/*
 * Measures where the overlay stands and turns rectangles of the window into the overlay's own
 * coordinates. The caller must put viewProps on the overlay's view: its layout event fills place,
 * and until then safe is undefined and within shifts nothing.
 */
import { useRef, useState } from 'react';
import { type View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import type { Rect } from '@/lib/geometry';
import { measureView } from '@/platform/measureView';
import { useWindowSize } from '@/platform/windowSize';
import { useVisualViewport } from '@/ui/sheet';
import { menuSafeArea } from '@/ui/sheet/menuGeometry';

/**
 * Rectangles that don't overlap give a zero width or height, not a negative one.
 */
const intersection = (a: Rect, b: Rect): Rect => {
  const x = Math.max(a.x, b.x);
  const y = Math.max(a.y, b.y);
  const width = Math.max(0, Math.min(a.x + a.width, b.x + b.width) - x);
  const height = Math.max(0, Math.min(a.y + a.height, b.y + b.height) - y);
  return { x, y, width, height };
};

/** Where the overlay stands in the window, which on tablets it has only a part of, and its safe part. */
export function useFocusArea() {
  const ref = useRef<View>(null);
  const [place, setPlace] = useState<Rect>();
  const window = useWindowSize();
  const viewport = useVisualViewport();
  const insets = useSafeAreaInsets();
  const onLayout = () => measureView(ref.current, setPlace);

  const within = (rect: Rect): Rect => ({
    ...rect,
    x: rect.x - (place?.x ?? 0),
    y: rect.y - (place?.y ?? 0),
  });
  // Everything is worked out in window coordinates first and shifted last; mixing the two would
  // move the area twice.
  const safe = place && within(menuSafeArea(window, intersection(viewport, place), insets));
  return { safe, within, viewProps: { ref, onLayout } };
}
