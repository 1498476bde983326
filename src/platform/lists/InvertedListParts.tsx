/** On a phone React Native's own list and scroll view do everything, holding the reader's place included. */
import type { VirtualizedList } from 'react-native';

import type { Growth } from './growth';

export { ScrollView as InvertedScrollView, VirtualizedList } from 'react-native';

/** How long newly needed rows are gathered before they are drawn together. */
export const BATCH_MS = 50;

/** The last that was heard of is as new as the places on the screen. */
export const offsetNow = <T,>(_list: VirtualizedList<T>, heard: number) => heard;

/** Until rows have changed their height. */
const LAYOUT_COMES_MS = 50;

/**
 * What grows keeps its lower edge. Each step of the animation goes as far as the list reaches by then, and a
 * finger ends it.
 */
export const scrollWithGrowth = <T,>(
  list: VirtualizedList<T>,
  { growth, way, lossBelow }: Growth,
  from: number,
) => {
  const offset = Math.max(0, from + way + growth / 2 - lossBelow);
  const scroll = () => list.scrollToOffset({ offset, animated: true });
  // For a loss out of sight the list makes up at once, which would end the scrolling.
  const timer = setTimeout(scroll, lossBelow ? LAYOUT_COMES_MS : 0);
  return () => clearTimeout(timer);
};
