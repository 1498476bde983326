import { useEffect, useRef } from 'react';
import type { View } from 'react-native';

import { PlainView } from '../PlainView';
import type { SlidingViewProps } from './SlidingView.types';

const LISTENER = 1;

/** An animated view takes longer to draw than the rest of the row, though few rows are ever moved. */
export function SlidingView({ offset, style, children }: SlidingViewProps) {
  const ref = useRef<View>(null);
  useEffect(() => {
    if (!offset) return;
    const place = (x: number) => {
      const element = ref.current as unknown as HTMLElement | null;
      if (element) element.style.transform = `translateX(${x}px)`;
    };
    place(offset.get());
    offset.addListener(LISTENER, place);
    return () => offset.removeListener(LISTENER);
  }, [offset]);
  return (
    <PlainView ref={ref} style={style}>
      {children}
    </PlainView>
  );
}
