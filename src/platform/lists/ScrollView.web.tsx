import { Component, type Ref } from 'react';
import {
  ScrollView as BrowserScrollView,
  type ScrollViewProps,
  type ViewStyle,
} from 'react-native';

import './steadyPress';
import { whileShown } from '../whenShown';

interface Scroller extends HTMLElement {
  getInnerViewNode(): HTMLElement;
}

interface Place {
  child: HTMLElement;
  top: number;
}

interface Props extends ScrollViewProps {
  /** `items` is what the children are made from, but for those before that index. */
  maintainVisibleContentPosition?: { minIndexForVisible: number; items?: unknown } | null;
  scrollerRef?: Ref<unknown>;
}

/** React says only to classes when the page is about to change. */
class HoldingScrollView extends Component<Props> {
  private scroller: Scroller | null = null;

  private readonly setScroller = (node: unknown) => {
    const { scrollerRef } = this.props;
    this.scroller = node as Scroller | null;
    if (typeof scrollerRef === 'function') scrollerRef(node);
    else if (scrollerRef) scrollerRef.current = node;
  };

  componentDidMount() {
    const { contentOffset } = this.props;
    if (this.scroller && contentOffset) this.scroller.scrollTop = contentOffset.y;
  }

  getSnapshotBeforeUpdate(previous: Props): Place[] {
    const { scroller, props } = this;
    const { items, minIndexForVisible = 0 } = props.maintainVisibleContentPosition ?? {};
    // Looking for places costs the browser a layout: too much for each time that rows are drawn in a scroll.
    if (!scroller || items === previous.maintainVisibleContentPosition?.items) return [];
    const children = Array.from(scroller.getInnerViewNode().children) as HTMLElement[];
    const first = children.findIndex(
      ({ offsetTop, offsetHeight }) => offsetTop + offsetHeight > scroller.scrollTop,
    );
    // Whoever is at the top wants to see what comes there.
    if (first <= minIndexForVisible) return [];
    return children.slice(first, first + 2).map((child) => ({ child, top: child.offsetTop }));
  }

  componentDidUpdate(_props: Props, _state: unknown, held: Place[]) {
    const ways = held
      .filter(({ child }) => child.isConnected)
      .map(({ child, top }) => child.offsetTop - top)
      // The one that went further has a new place in the list.
      .sort((a, b) => Math.abs(a) - Math.abs(b));
    if (this.scroller && ways[0]) this.scroller.scrollTop += ways[0];
  }

  render() {
    const { scrollerRef: _, maintainVisibleContentPosition: __, ...rest } = this.props;
    const { contentOffset: ___, style, ...props } = rest;
    return (
      <BrowserScrollView
        {...props}
        ref={this.setScroller as never}
        onScroll={whileShown(props.onScroll)}
        // Each one, at most one a frame: the last might else be told only once another screen covers the list.
        scrollEventThrottle={1}
        style={[style, OWN_WAY]}
      />
    );
  }
}

/** The browser's own way follows a child that moves to the top, and a pull at the top reloads the page. */
const OWN_WAY = { overflowAnchor: 'none', overscrollBehaviorY: 'contain' } as ViewStyle;

/**
 * Adds what the browser's version lacks: it begins at its `contentOffset`; with
 * `maintainVisibleContentPosition`, and once the first item is out of sight, those on the screen stay where
 * they are when others come, go or move before them.
 */
export function ScrollView({ ref, ...props }: ScrollViewProps & { ref?: Ref<unknown> }) {
  return <HoldingScrollView {...props} scrollerRef={ref} />;
}
