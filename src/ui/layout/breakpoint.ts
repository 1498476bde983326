import { useSyncExternalStore } from 'react';
import { Dimensions, useWindowDimensions } from 'react-native';

import { theme } from '../theme';

type BreakpointMode = 'compact' | 'expanded';

const TABLET_MIN_SHORTEST_SIDE = 600;

/** The window shrinks in split screen, the screen does not: a phone on its side is no tablet. */
export const resolveBreakpoint = (windowWidth: number, shortestSide = Infinity): BreakpointMode =>
  windowWidth >= theme.breakpoint.expanded && shortestSide >= TABLET_MIN_SHORTEST_SIDE
    ? 'expanded'
    : 'compact';

const isExpanded = (windowWidth: number, shortestSide?: number) =>
  resolveBreakpoint(windowWidth, shortestSide) === 'expanded';

function deviceShortestSide() {
  const { width, height } = Dimensions.get('screen');
  return Math.min(width, height);
}

export function useDeviceShortestSide() {
  useWindowDimensions();
  return deviceShortestSide();
}

export function useBreakpoint() {
  const { width } = useWindowDimensions();
  const mode = resolveBreakpoint(width, deviceShortestSide());
  return { mode, expanded: mode === 'expanded', width };
}

const subscribe = (onChange: () => void) => {
  const subscription = Dimensions.addEventListener('change', onChange);
  return () => subscription.remove();
};

export const isExpandedNow = () => isExpanded(Dimensions.get('window').width, deviceShortestSide());

/** Whether turning the screen can make room for two panes. */
export const isTabletNow = () => deviceShortestSide() >= TABLET_MIN_SHORTEST_SIDE;

export const useIsTablet = () => useSyncExternalStore(subscribe, isTabletNow, isTabletNow);

/** Like `useBreakpoint().expanded`, but draws again only when the layout flips, not at every width. */
export const useExpanded = () => useSyncExternalStore(subscribe, isExpandedNow, isExpandedNow);
