import { useLayoutEffect, useRef } from 'react';
import type { View } from 'react-native';

import { PlainView } from '../PlainView';
import { followOffset } from './rowOffset.web';
import type { SlidingViewProps } from './SlidingView.types';

/** An animated view takes longer to draw than the rest of the row, though few rows are ever moved. */
export function SlidingView({ offset, style, children }: SlidingViewProps) {
  const ref = useRef<View>(null);
  // Before anything is drawn, or the buttons would come a moment after the row's edge.
  useLayoutEffect(() => {
    if (!offset) return;
    return followOffset(offset, (x) => {
      const element = ref.current as unknown as HTMLElement | null;
      if (element) element.style.transform = `translateX(${x}px)`;
    });
  }, [offset]);
  return (
    <PlainView ref={ref} style={style}>
      {children}
    </PlainView>
  );
}
