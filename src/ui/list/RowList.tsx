import { useCallback, useState, type ReactElement } from 'react';
import { FlatList, type ScrollViewProps, type ViewToken } from 'react-native';

import { RefreshControl } from '@/platform/RefreshControl';
import { ScrollView } from '@/platform/ScrollView';

import { useTheme } from '../theme';

export interface RowListProps<T> {
  /** From the top down. Rows of several kinds, such as headers of sections, are items of several kinds. */
  items: readonly T[];
  keyOf: (item: T) => string;
  /** Draws a memoised row. All rows are drawn again when this changes, so it keeps its identity. */
  renderRow: (item: T) => ReactElement;
  empty?: ReactElement;
  /** Lets the list be pulled down to refresh it. */
  onRefresh?: () => void;
  refreshing?: boolean;
  keyboardDismissMode?: ScrollViewProps['keyboardDismissMode'];
}

/** Every list that is read from the top: chats, search results, members, contacts. */
export function RowList<T>({
  items,
  keyOf,
  renderRow,
  empty,
  onRefresh,
  refreshing = false,
  keyboardDismissMode,
}: RowListProps<T>) {
  const { color } = useTheme();
  const renderItem = useCallback(({ item }: { item: T }) => renderRow(item), [renderRow]);
  const hold = useHold(items, keyOf);
  return (
    <FlatList
      data={items}
      keyExtractor={keyOf}
      renderItem={renderItem}
      ListEmptyComponent={empty}
      {...hold}
      renderScrollComponent={renderScroll}
      refreshControl={
        onRefresh && (
          <RefreshControl
            refreshing={refreshing}
            onRefresh={onRefresh}
            colors={[color.accent]}
            progressBackgroundColor={color.surface}
          />
        )
      }
      initialNumToRender={14}
      maxToRenderPerBatch={30}
      windowSize={11}
      removeClippedSubviews={false}
      // Any slower, and Android may drop the event that follows when the list holds its place.
      scrollEventThrottle={16}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode={keyboardDismissMode}
    />
  );
}

const renderScroll = (props: ScrollViewProps) => <ScrollView {...props} />;

const HOLD = { minIndexForVisible: 0 };
const ANY_PART = { itemVisiblePercentThreshold: 0 };

/**
 * Once the first row is out of sight, the rows on the screen stay where they are while others come, go or
 * move above them. The first of them holds the place, unless it is itself the one that moves.
 */
const useHold = <T,>(items: readonly T[], keyOf: (item: T) => string) => {
  const [onScreen, setOnScreen] = useState<ViewToken[]>([]);
  const [onViewableItemsChanged] = useState(
    () =>
      ({ viewableItems }: { viewableItems: ViewToken[] }) =>
        setOnScreen(viewableItems.slice(0, 2)),
  );
  const [first, second] = onScreen;
  const isAway = !!first?.index;
  const next = isAway && second && items[items.findIndex((item) => keyOf(item) === first.key) + 1];
  return {
    onViewableItemsChanged,
    viewabilityConfig: ANY_PART,
    maintainVisibleContentPosition: next && keyOf(next) === second.key ? HOLD : undefined,
  };
};
