import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { type View } from 'react-native';

import { whenShown } from '@/platform/whenShown';
import { useWindowSize } from '@/platform/windowSize';

/** The size of a view that fills what it lies in. It is known before the view is first drawn. */
export const useBox = () => {
  const window = useWindowSize();
  const view = useRef<View>(null);
  const [box, setBox] = useState({ width: window.width, height: window.height });

  const measured = (width: number, height: number) => {
    if (width > 0 && (width !== box.width || height !== box.height)) setBox({ width, height });
  };
  const measure = useEffectEvent(() => {
    const { offsetWidth, offsetHeight } = view.current as unknown as HTMLElement;
    measured(offsetWidth, offsetHeight);
  });
  useLayoutEffect(() => measure(), [window.width, window.height]);
  const onLayout = whenShown(({ width, height }) =>
    measured(Math.round(width), Math.round(height)),
  );

  return { ...box, frame: { ref: view, onLayout } };
};
