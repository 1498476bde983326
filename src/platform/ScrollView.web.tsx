import { Component, type Ref } from 'react';
import {
  ScrollView as BrowserScrollView,
  type ScrollViewProps,
  type ViewStyle,
} from 'react-native';

interface Scroller extends HTMLElement {
  getInnerViewNode(): HTMLElement;
}

interface Place {
  child: HTMLElement;
  top: number;
}

interface Props extends ScrollViewProps {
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

  getSnapshotBeforeUpdate(): Place | null {
    const { scroller } = this;
    const hold = this.props.maintainVisibleContentPosition;
    if (!scroller || !hold) return null;
    const children = Array.from(scroller.getInnerViewNode().children) as HTMLElement[];
    const child = children
      .slice(hold.minIndexForVisible)
      .find(({ offsetTop, offsetHeight }) => offsetTop + offsetHeight > scroller.scrollTop);
    return child ? { child, top: child.offsetTop } : null;
  }

  componentDidUpdate(_props: Props, _state: unknown, held: Place | null) {
    if (!this.scroller || !held?.child.isConnected) return;
    const moved = held.child.offsetTop - held.top;
    if (moved) this.scroller.scrollTop += moved;
  }

  render() {
    const { scrollerRef: _, maintainVisibleContentPosition: __, style, ...props } = this.props;
    return (
      <BrowserScrollView {...props} ref={this.setScroller as never} style={[style, OWN_WAY]} />
    );
  }
}

/** The browser's own way follows a child that moves to the top, and a pull at the top reloads the page. */
const OWN_WAY = { overflowAnchor: 'none', overscrollBehaviorY: 'contain' } as ViewStyle;

/**
 * Adds what the browser's version lacks: with `maintainVisibleContentPosition` the first child on the
 * screen stays where it is when others come, go or move before it.
 */
export function ScrollView({ ref, ...props }: ScrollViewProps & { ref?: Ref<unknown> }) {
  return <HoldingScrollView {...props} scrollerRef={ref} />;
}
