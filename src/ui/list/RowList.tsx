import { useCallback, type ReactElement } from 'react';
import { FlatList, type ScrollViewProps } from 'react-native';

import { RefreshControl } from '@/platform/RefreshControl';
import { ScrollView } from '@/platform/ScrollView';
import { useHeldPlace } from '@/platform/useHeldPlace';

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
  /** The end of the list is less than half a screen away. */
  onNearEnd?: () => void;
  footer?: ReactElement;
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
  onNearEnd,
  footer,
  keyboardDismissMode,
}: RowListProps<T>) {
  const { color } = useTheme();
  const renderItem = useCallback(({ item }: { item: T }) => renderRow(item), [renderRow]);
  const heldPlace = useHeldPlace(items, keyOf);
  return (
    <FlatList
      data={items}
      keyExtractor={keyOf}
      renderItem={renderItem}
      ListEmptyComponent={empty}
      ListFooterComponent={footer}
      onEndReached={onNearEnd}
      onEndReachedThreshold={0.5}
      {...heldPlace}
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
