import { useState } from 'react';
import type { FlatListProps, ViewToken } from 'react-native';

const HOLD = { minIndexForVisible: 0 };
const ANY_PART = { itemVisiblePercentThreshold: 0 };

type HeldPlace = Pick<
  FlatListProps<unknown>,
  'maintainVisibleContentPosition' | 'onViewableItemsChanged' | 'viewabilityConfig'
>;

/**
 * For a list that is read from the top: once the first row is out of sight, the rows on the screen stay where
 * they are while others come, go or move above them.
 */
export const useHeldPlace = <T>(
  items: readonly T[],
  keyOf: (item: T) => string,
  _hasHeader: boolean,
): HeldPlace => {
  const [[first, second], setOnScreen] = useState<ViewToken[]>([]);
  const [onViewableItemsChanged] = useState(
    () =>
      ({ viewableItems }: { viewableItems: ViewToken[] }) =>
        setOnScreen(viewableItems.slice(0, 2)),
  );
  const wayOf = ({ key, index }: ViewToken) =>
    Math.abs(items.findIndex((item) => keyOf(item) === key) - index!);
  // The phone holds the first row on the screen, and would follow it to the top of the list. Of two
  // neighbours, the one that went further is the one that moved.
  const isHeld = !!first?.index && !!second && wayOf(first) <= wayOf(second);
  return {
    onViewableItemsChanged,
    viewabilityConfig: ANY_PART,
    maintainVisibleContentPosition: isHeld ? HOLD : undefined,
  };
};
