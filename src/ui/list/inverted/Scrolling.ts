import type {
  LayoutChangeEvent,
  NativeScrollEvent,
  NativeSyntheticEvent,
  ViewabilityConfigCallbackPairs,
  ViewToken,
  VirtualizedList,
} from 'react-native';

import type { Growth } from '@/platform/lists/growth';
import { offsetNow, scrollWithGrowth } from '@/platform/lists/InvertedListParts';

import type { InvertedListHandle, InvertedListProps } from '../InvertedList';
import { Jumps, type ScrolledView } from './jumps';
import { RowHeights } from './rowHeights';
import type { RowInSight } from './SteadyList';

const SCROLL_REPORT_MS = 64;
const HALF = { itemVisiblePercentThreshold: 50 };
const PROMINENT = { viewAreaCoveragePercentThreshold: 40 };
const EVENT_COMES_MS = 120;
const FRAME_MS = 16;

type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>;

/** What the phone's list doesn't offer. A browser test tells when a new version has changed it. */
interface Internals {
  state: { pendingScrollUpdateCount: number };
  _onScroll(event: ScrollEvent): void;
}

const keysOf = (rows: ViewToken[]) => rows.map(({ key }) => key);

/** Calls `run` at once and then at most once in `ms`; the last call always comes, if late. */
const atMostEvery = (ms: number, run: () => void) => {
  let last = -Infinity;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const runNow = () => {
    clearTimeout(timer);
    timer = undefined;
    last = Date.now();
    run();
  };
  const call = () => {
    const wait = last + ms - Date.now();
    if (wait <= 0) runNow();
    else timer ??= setTimeout(runNow, wait);
  };
  return { call, cancel: () => clearTimeout(timer) };
};

/** Where an inverted list stands and what its rows measure: what changes without a new drawing. */
export class Scrolling<T> implements ScrolledView, InvertedListHandle {
  offset = 0;
  height = 0;
  contentHeight = 0;
  private width = 0;
  /** The jump to the newest end that is under way. */
  private wayBack: Promise<void> | null = null;
  private list: VirtualizedList<T> | null = null;

  readonly heights = new RowHeights<T>(
    (item) => this.props.keyOf(item),
    (item) => this.props.estimateHeight(item),
  );
  /** None at the newest end: whoever is there goes on to what comes. */
  readonly rowInSight: RowInSight = {};
  private readonly jumps = new Jumps(this);
  private stopGrowth = () => {};
  private readonly reports = atMostEvery(SCROLL_REPORT_MS, () =>
    this.props.onScroll?.(this.offset),
  );

  constructor(private props: InvertedListProps<T>) {}

  update(props: InvertedListProps<T>, list: VirtualizedList<T> | null) {
    this.props = props;
    this.list = list;
  }

  close() {
    this.jumps.stop();
    this.wayBack = null;
    this.reports.cancel();
  }

  scrollToOffset(offset: number, animated: boolean) {
    const jump = this.jumps.go(
      () => offset,
      () => true,
      animated,
    );
    this.wayBack = offset === 0 ? jump : null;
    void jump.then(() => {
      if (this.wayBack === jump) this.endWayBack();
    });
  }

  get offsetNow() {
    return this.list ? offsetNow(this.list, this.offset) : this.offset;
  }

  get isReturning() {
    return this.wayBack !== null;
  }

  private endWayBack() {
    this.wayBack = null;
    this.reports.call();
  }

  scrollWithGrowth(growth: Growth) {
    this.jumps.stop();
    this.stopGrowth();
    if (this.list) this.stopGrowth = scrollWithGrowth(this.list, growth, this.offset);
  }

  private middleOf(index: number) {
    const { insetNewest = 0 } = this.props;
    return insetNewest + this.heights.top(index) - (this.height - this.heights.height(index)) / 2;
  }

  scrollToKey(key: string, animated: boolean) {
    const { heights } = this;
    let index = heights.indexOf(key);
    if (index < 0) return false;
    this.wayBack = null;
    const goal = () => {
      index = heights.indexOf(key, index);
      return index < 0 ? null : this.middleOf(index);
    };
    void this.jumps.go(goal, () => heights.isMeasured(index), animated);
    return true;
  }

  isInSight(index: number) {
    const top = this.heights.top(index) + (this.props.insetNewest ?? 0) - this.offset;
    return top < this.height && top + this.heights.height(index) > 0;
  }

  scrollTo(offset: number, animated: boolean) {
    this.list?.scrollToOffset({ offset, animated });
  }

  /**
   * The list waits for a scroll event after each change at the newest end, and until then neither draws rows
   * nor tells which can be seen. When nothing had to be scrolled, none comes by itself. Returns how to end it.
   */
  bringMissingEvent() {
    let timer: ReturnType<typeof setTimeout>;
    let wasWaiting = false;
    const look = () => {
      const list = this.list as unknown as Internals | null;
      const isWaiting = !!list && list.state.pendingScrollUpdateCount > 0;
      // One more: the list only counts down with the others.
      if (isWaiting || wasWaiting) list?._onScroll(this.standingStill());
      wasWaiting = isWaiting;
      if (isWaiting) timer = setTimeout(look, FRAME_MS);
    };
    timer = setTimeout(look, EVENT_COMES_MS);
    return () => clearTimeout(timer);
  }

  private standingStill() {
    const nativeEvent = {
      contentOffset: { x: 0, y: this.offset },
      contentSize: { width: this.width, height: this.contentHeight },
      layoutMeasurement: { width: this.width, height: this.height },
      zoomScale: 1,
    };
    return { timeStamp: 0, nativeEvent } as ScrollEvent;
  }

  readonly onLayout = ({ nativeEvent }: LayoutChangeEvent) => {
    const { width, height } = nativeEvent.layout;
    if (this.width && width !== this.width) this.heights.doubt();
    this.width = width;
    this.height = height;
  };

  readonly onContentSizeChange = (_width: number, height: number) => {
    this.contentHeight = height;
    this.props.onContentSizeChange?.(height);
  };

  readonly onScroll = ({ nativeEvent }: ScrollEvent) => {
    this.offset = nativeEvent.contentOffset.y;
    this.reports.call();
  };

  readonly onScrollBeginDrag = () => {
    this.jumps.stop();
    this.wayBack = null;
    this.stopGrowth();
    this.props.onDragStart?.();
  };

  readonly onEndReached = () => this.props.onNearOldest?.();

  /** The list takes them once and for all. */
  readonly viewability: ViewabilityConfigCallbackPairs = [
    {
      viewabilityConfig: HALF,
      onViewableItemsChanged: ({ viewableItems }) => {
        const [newest] = viewableItems;
        this.rowInSight.current = newest?.index ? newest.key : undefined;
        this.props.onHalfVisible?.(keysOf(viewableItems));
      },
    },
    {
      viewabilityConfig: PROMINENT,
      onViewableItemsChanged: (rows) => this.props.onProminent?.(keysOf(rows.viewableItems)),
    },
  ];
}
