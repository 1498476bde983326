import * as lists from '@react-native/virtualized-lists';
import {
  Component,
  createContext,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
  type ReactNode,
  type Ref,
} from 'react';
import {
  ScrollView,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  type ScrollViewProps,
  type ViewStyle,
} from 'react-native';

import type { Growth } from './growth';
import './steadyPress';
import {
  followGrowth,
  HeldPlace,
  listenForDrags,
  readFromTheTop,
  type Scroller,
} from './invertedScroller';
import { whenShown, whileShown } from '../whenShown';

/** The browser's version carries an old copy of this list, which loses sight of its rows after insertions. */
export const { VirtualizedList } = (lists as unknown as { default: typeof lists }).default;

// In development that list looks for scroll views inside each other, with a context that the browser's lacks.
Object.assign(ScrollView, { Context: createContext(null) });

/** A browser without a graphics card drops a frame for every change of the page, so they are few and large. */
export const BATCH_MS = 150;
const SCROLL_EVENT_MS = 64;

type Props = ScrollViewProps & { ref?: Ref<unknown> };

/** Hears when what is in it is about to change on the page, which no hook does. */
class BeforeChange extends Component<{ run: () => void; children: ReactNode }> {
  getSnapshotBeforeUpdate() {
    this.props.run();
    return null;
  }
  // It goes with the other.
  componentDidUpdate() {}
  render() {
    return this.props.children;
  }
}

/** Adds what the browser's version lacks: the reader's place is held, the wheel turns the right way, drags are told. */
export function InvertedScrollView({
  ref,
  maintainVisibleContentPosition: hold,
  onScrollBeginDrag,
  onLayout,
  onContentSizeChange,
  style,
  contentContainerStyle,
  ...props
}: Props) {
  const scroller = useRef<Scroller>(null);
  const [place] = useState(() => new HeldPlace());
  const firstHeld = hold?.minIndexForVisible ?? null;

  useImperativeHandle(ref, () => scroller.current);
  useLayoutEffect(() => place.watch(scroller.current!), [place]);
  // The list has drawn something: after the page has changed, and before anybody sees it.
  useLayoutEffect(() => {
    place.restore(firstHeld);
    readFromTheTop(scroller.current!);
  });
  useLayoutEffect(
    () =>
      listenForDrags(scroller.current!, () =>
        onScrollBeginDrag?.({} as NativeSyntheticEvent<NativeScrollEvent>),
      ),
    [onScrollBeginDrag],
  );

  return (
    <BeforeChange run={() => place.follow()}>
      <ScrollView
        {...props}
        ref={scroller as never}
        onScroll={whileShown(props.onScroll)}
        onLayout={(event) => whenShown(() => onLayout?.(event))(event)}
        onContentSizeChange={(width, height) => width && onContentSizeChange?.(width, height)}
        scrollEventThrottle={SCROLL_EVENT_MS}
        style={[style, OWN_WAY]}
        contentContainerStyle={[PLAIN_COLUMN, contentContainerStyle]}
      />
    </BeforeChange>
  );
}

const OWN_WAY = { overflowAnchor: 'none', overscrollBehaviorY: 'contain' } as ViewStyle;
/** As a flexible box it would be laid out anew, row by row, whenever one more is drawn. */
const PLAIN_COLUMN = { display: 'block', readingFlow: 'source-order' } as unknown as ViewStyle;

/** The list itself hears of a scroll a while later, while places on the screen are known at once. */
export const offsetNow = <T,>(list: lists.VirtualizedList<T>) =>
  (list.getScrollRef() as unknown as HTMLElement).scrollTop;

export const scrollWithGrowth = <T,>(list: lists.VirtualizedList<T>, growth: Growth) =>
  followGrowth(list.getScrollRef() as unknown as HTMLElement, growth);
