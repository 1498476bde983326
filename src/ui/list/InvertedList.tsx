import {
  createContext,
  use,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
  type ReactElement,
  type Ref,
} from 'react';
import { View, type CellRendererProps, type ScrollViewProps } from 'react-native';
import Animated from 'react-native-reanimated';

import { GROWS, type Growth } from '@/platform/lists/growth';
import { BATCH_MS, InvertedScrollView } from '@/platform/lists/InvertedListParts';
import { useReducedMotion } from '@/platform/reducedMotion';
import { whenShown } from '@/platform/whenShown';

import { useLeaving } from '../useLeaving';
import type { RowHeights } from './inverted/rowHeights';
import { Scrolling } from './inverted/Scrolling';
import { SteadyList } from './inverted/SteadyList';

/** Offsets are distances from the newest end. */
export interface InvertedListHandle {
  readonly offset: number;
  /** To reckon with places on the screen. Asking for it takes the browser longer. */
  readonly offsetNow: number;
  /** A jump is on its way to the newest end. */
  readonly isReturning: boolean;
  scrollToOffset: (offset: number, animated: boolean) => void;
  /** While something in a row grows. */
  scrollWithGrowth: (growth: Growth) => void;
  /** Puts the row in the middle, drawn before or not. False when there is no such row. */
  scrollToKey: (key: string, animated: boolean) => boolean;
}

export interface InvertedListProps<T> {
  ref?: Ref<InvertedListHandle>;
  /** The newest first; the same array as long as nothing changes. */
  items: readonly T[];
  keyOf: (item: T) => string;
  /** Draws a memoised row. All rows are drawn again when this changes, so it keeps its identity. */
  renderRow: (item: T, index: number) => ReactElement;
  /** A rough height for a row that was never drawn. */
  estimateHeight: (item: T) => number;
  /** When it changes, the list's lower edge has to move by as much: the rows stay where they are. */
  insetNewest?: number;
  insetOldest?: number;
  /** Stands beyond the oldest row. */
  oldestEnd?: ReactElement | null;
  /** Stands in the middle when there are no rows. */
  empty?: ReactElement | null;
  /** The oldest end is nearer than 0.3 of the visible height. Told again when the list has grown. */
  onNearOldest?: () => void;
  /** The distance from the newest end, at most once in 64 ms; the last one always comes. */
  onScroll?: (offset: number) => void;
  onContentSizeChange?: (height: number) => void;
  onDragStart?: () => void;
  /** The keys of the rows of which at least half can be seen. */
  onHalfVisible?: (keys: string[]) => void;
  /** The keys of the rows that are shown whole or cover at least 40 % of the list. */
  onProminent?: (keys: string[]) => void;
}

/** For conversations and channel feeds: the newest at the bottom. What is read from the top is a `RowList`. */
export function InvertedList<T>(props: InvertedListProps<T>) {
  const { ref, keyOf, renderRow, oldestEnd = null, empty } = props;
  const { insetNewest = 0, insetOldest = 0 } = props;
  const isHeld = useIsHeld(insetNewest);
  const [scrolling] = useState(() => new Scrolling(props));
  const list = useRef<SteadyList<T>>(null);
  const isReduced = useReducedMotion();
  const { rows: items, leaving } = useLeaving(
    props.items,
    keyOf,
    GROWS.transitionDuration,
    (index) => !isReduced && scrolling.isInSight(index),
  );
  useLayoutEffect(() => scrolling.update(props, list.current));
  useImperativeHandle(ref, () => scrolling, [scrolling]);
  useEffect(() => () => scrolling.close(), [scrolling]);
  useEffect(() => scrolling.bringMissingEvent(), [scrolling, items]);

  return (
    <HeightsContext value={scrolling.heights as RowHeights<unknown>}>
      <SteadyList<T>
        ref={list}
        extraData={scrolling.rowInSight}
        inverted
        style={FILL}
        data={items}
        getItem={itemAt}
        getItemCount={countItems}
        keyExtractor={keyOf}
        renderItem={({ item, index }) =>
          leaving.has(item) ? (
            <ClosingGap height={scrolling.heights.height(index)} />
          ) : (
            renderRow(item, index)
          )
        }
        getItemLayout={(rows: readonly T[], index) => {
          scrolling.heights.use(rows);
          const length = scrolling.heights.height(index);
          return { index, length, offset: insetNewest + scrolling.heights.top(index) };
        }}
        CellRendererComponent={MeasuredCell}
        renderScrollComponent={renderScroll}
        maintainVisibleContentPosition={isHeld ? HOLD : undefined}
        initialNumToRender={12}
        windowSize={11}
        maxToRenderPerBatch={10}
        updateCellsBatchingPeriod={BATCH_MS}
        contentContainerStyle={[
          { paddingTop: insetNewest, paddingBottom: insetOldest },
          !items.length && CENTRED,
        ]}
        ListFooterComponent={oldestEnd}
        ListEmptyComponent={empty ? <View>{empty}</View> : null}
        onLayout={scrolling.onLayout}
        onContentSizeChange={scrolling.onContentSizeChange}
        onScroll={scrolling.onScroll}
        // Any slower, and Android may drop the event that follows when the list holds its place.
        scrollEventThrottle={16}
        onScrollBeginDrag={scrolling.onScrollBeginDrag}
        onEndReached={scrolling.onEndReached}
        onEndReachedThreshold={0.3}
        viewabilityConfigCallbackPairs={scrolling.viewability}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="interactive"
      />
    </HeightsContext>
  );
}

const LAYOUT_COMES_MS = 100;

/** The list would take a new inset for rows that came, and scroll to make up for them. */
const useIsHeld = (insetNewest: number) => {
  const [knownInset, setKnownInset] = useState(insetNewest);
  useEffect(() => {
    const timer = setTimeout(() => setKnownInset(insetNewest), LAYOUT_COMES_MS);
    return () => clearTimeout(timer);
  }, [insetNewest]);
  return knownInset === insetNewest;
};

const FILL = { flex: 1 };
const HOLD = { minIndexForVisible: 0 };
const CENTRED = { display: 'flex', flexGrow: 1, justifyContent: 'center' } as const;

const itemAt = <T,>(items: readonly T[], index: number) => items[index];
const countItems = (items: readonly unknown[]) => items.length;
const renderScroll = (props: ScrollViewProps) => <InvertedScrollView {...props} />;

/** Where a row was that has gone: the rows beyond it come nearer without a jolt. */
function ClosingGap({ height }: { height: number }) {
  const [closes] = useState({
    animationName: { from: { height }, to: { height: 0 } },
    animationDuration: GROWS.transitionDuration,
    animationTimingFunction: GROWS.transitionTimingFunction,
    animationFillMode: 'forwards',
  } as const);
  return <Animated.View style={closes} />;
}

const HeightsContext = createContext<RowHeights<unknown> | null>(null);

/** The list doesn't measure its rows when it is told their heights. */
function MeasuredCell<T>({ cellKey, index, item: _, ...props }: CellRendererProps<T>) {
  const heights = use(HeightsContext);
  return (
    <View
      {...props}
      onLayout={whenShown(({ height }) => heights?.measure(cellKey, index, height))}
    />
  );
}
