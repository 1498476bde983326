import { createContext, type ReactElement, use, useCallback, useRef, useState } from 'react';
import { FlatList, View, type ScrollViewProps } from 'react-native';

import { RefreshControl } from '@/platform/lists/RefreshControl';
import { ScrollView } from '@/platform/lists/ScrollView';
import { useHeldPlace } from '@/platform/lists/useHeldPlace';
import { measureView } from '@/platform/measureView';

import { useTheme } from '../theme';

export interface RowListProps<T> {
  /** From the top down. Rows of several kinds, such as headers of sections, are items of several kinds. */
  items: readonly T[];
  keyOf: (item: T) => string;
  /** Draws a memoised row. All rows are drawn again when this changes, so it keeps its identity. */
  renderRow: (item: T) => ReactElement;
  /** Scrolls away with the rows. */
  header?: ReactElement;
  /** It changes its height for a reason of its own: the rows are to move with it. */
  isHeaderMoving?: boolean;
  empty?: ReactElement;
  /** Lets the list be pulled down to refresh it. */
  onRefresh?: () => void;
  refreshing?: boolean;
  /** The end of the list is less than half a screen away. */
  onNearEnd?: () => void;
  footer?: ReactElement;
  /**
   * For heavy rows of known heights: they are placed without being measured, and fewer are drawn ahead. Offsets
   * count from the first row.
   */
  placeOf?: (index: number) => { offset: number; length: number };
  /** How many fill the screen; the others are drawn a moment later. */
  firstRows?: number;
  /** How far it is scrolled when it comes. Beyond the header this needs `placeOf`. */
  startAt?: number;
  onScroll?: (offset: number) => void;
  /** For a header that takes part in the scrolling. The list's own scroller does without. */
  renderScroller?: (props: ScrollViewProps) => ReactElement<ScrollViewProps>;
  keyboardDismissMode?: ScrollViewProps['keyboardDismissMode'];
}

const RevealContext = createContext((_view: View | null) => {});

/** For what opens in a row: scrolls the list until that can be seen down to its end. */
export const useReveal = () => use(RevealContext);

/** Every list that is read from the top: chats, search results, members, contacts. */
export function RowList<T>({
  items,
  keyOf,
  renderRow,
  header,
  isHeaderMoving = false,
  empty,
  onRefresh,
  refreshing = false,
  onNearEnd,
  footer,
  placeOf,
  firstRows = placeOf ? 3 : 14,
  startAt = 0,
  onScroll,
  renderScroller = renderScroll,
  keyboardDismissMode,
}: RowListProps<T>) {
  const { color, scheme } = useTheme();
  const renderItem = useCallback(({ item }: { item: T }) => renderRow(item), [renderRow]);
  const heldPlace = useHeldPlace(items, keyOf, header !== undefined);
  const list = useRef<FlatList<T>>(null);
  const headerHeight = useRef(0);
  const offset = useRef(startAt);
  // A list with a header begins there, however far that is.
  const [start] = useState(
    () => startAt > 0 && startOf(items.length, header ? undefined : placeOf, startAt),
  );
  const reveal = useCallback((view: View | null) => {
    const frame = list.current?.getNativeScrollRef() as View | null | undefined;
    measureView(view, (row) =>
      measureView(frame, (visible) => {
        const below = row.y + row.height - visible.y - visible.height;
        // In a low window its beginning counts.
        const hidden = Math.min(below, row.y - visible.y);
        if (hidden > 0) list.current?.scrollToOffset({ offset: offset.current + hidden });
      }),
    );
  }, []);
  return (
    <RevealContext value={reveal}>
      <FlatList
        ref={list}
        onScroll={({ nativeEvent }) => {
          offset.current = nativeEvent.contentOffset.y;
          onScroll?.(offset.current);
        }}
        {...start}
        data={items}
        keyExtractor={keyOf}
        renderItem={renderItem}
        ListHeaderComponent={
          header && (
            <View
              onLayout={({ nativeEvent }) => {
                headerHeight.current = nativeEvent.layout.height;
              }}
            >
              {header}
            </View>
          )
        }
        ListEmptyComponent={empty}
        ListFooterComponent={footer}
        onEndReached={onNearEnd}
        onEndReachedThreshold={0.5}
        {...heldPlace}
        {...(isHeaderMoving && LET_GO)}
        renderScrollComponent={renderScroller}
        refreshControl={
          onRefresh && (
            <RefreshControl
              refreshing={refreshing}
              onRefresh={onRefresh}
              colors={[color.accent]}
              // In the dark no shadow sets it off from the rows.
              progressBackgroundColor={scheme === 'dark' ? color.border : color.surface}
            />
          )
        }
        getItemLayout={
          placeOf &&
          ((_, index) => {
            const { offset: below, length } = placeOf(index);
            return { index, offset: headerHeight.current + below, length };
          })
        }
        initialNumToRender={firstRows}
        maxToRenderPerBatch={placeOf ? 4 : 30}
        windowSize={placeOf ? 7 : 11}
        removeClippedSubviews={false}
        // Any slower, and Android may drop the event that follows when the list holds its place.
        scrollEventThrottle={16}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode={keyboardDismissMode}
      />
    </RevealContext>
  );
}

const LET_GO = { maintainVisibleContentPosition: undefined };

const startOf = (count: number, placeOf: RowListProps<unknown>['placeOf'], startAt: number) => {
  const contentOffset = { x: 0, y: startAt };
  if (!placeOf) return { contentOffset };
  let first = 0;
  while (first < count - 1 && placeOf(first + 1).offset <= startAt) first++;
  return { initialScrollIndex: first, contentOffset };
};

const renderScroll = (props: ScrollViewProps) => <ScrollView {...props} />;
