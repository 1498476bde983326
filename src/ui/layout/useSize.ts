import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';

import type { Size } from '@/lib/geometry';

/** The size of a view, nothing until it is laid out, and the `onLayout` that measures it. */
export const useSize = () => {
  const [size, setSize] = useState<Size>({ width: 0, height: 0 });
  const measure = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    const { width, height } = layout;
    if (width !== size.width || height !== size.height) setSize({ width, height });
  };
  return [size, measure] as const;
};
