import type { Ref } from 'react';
import { ScrollView, type ScrollViewProps } from 'react-native';

import { bothRefs } from './bothRefs';

export interface Drags {
  begin: () => void;
  /** Without a speed it may still run on. */
  end: (offset: number, speed?: number) => void;
  /** It has come to rest by itself. */
  rest: (offset: number) => void;
}

export interface DragScrollViewProps extends ScrollViewProps {
  /** Taken by the list whose scroller this is. */
  ref?: Ref<ScrollView>;
  viewRef: Ref<ScrollView>;
  drags: Drags;
}

/** A scroll view that tells what the user does with it. */
export const DragScrollView = ({ drags, ref, viewRef, ...props }: DragScrollViewProps) => (
  <ScrollView
    {...props}
    ref={bothRefs(ref, viewRef)}
    onScrollBeginDrag={(event) => {
      props.onScrollBeginDrag?.(event);
      drags.begin();
    }}
    onScrollEndDrag={(event) => {
      props.onScrollEndDrag?.(event);
      const { contentOffset, velocity } = event.nativeEvent;
      drags.end(contentOffset.y, velocity?.y);
    }}
    onMomentumScrollEnd={(event) => {
      props.onMomentumScrollEnd?.(event);
      drags.rest(event.nativeEvent.contentOffset.y);
    }}
  />
);
