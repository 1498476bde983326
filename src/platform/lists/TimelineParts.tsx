/** On a phone React Native's own list and scroll view do everything, holding the reader's place included. */
import type { VirtualizedList } from 'react-native';

import type { Growth } from './growth';

export { ScrollView as TimelineScrollView, VirtualizedList } from 'react-native';

/** How long newly needed rows are gathered before they are drawn together. */
export const BATCH_MS = 50;

/**
 * What grows keeps its lower edge. Each step of the animation goes as far as the list reaches by then, and a
 * finger ends it.
 */
export const scrollWithGrowth = <T,>(
  list: VirtualizedList<T>,
  { growth, way }: Growth,
  from: number,
) => {
  list.scrollToOffset({ offset: Math.max(0, from + way + growth / 2), animated: true });
  return () => {};
};
