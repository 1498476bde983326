import { useSyncExternalStore } from 'react';

import { onResize, screenSize, useWindowSize, windowSize } from '@/platform/windowSize';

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
  const { width, height } = screenSize();
  return Math.min(width, height);
}

export const useDeviceShortestSide = () =>
  useSyncExternalStore(onResize, deviceShortestSide, deviceShortestSide);

export function useBreakpoint() {
  const { width } = useWindowSize();
  const mode = resolveBreakpoint(width, useDeviceShortestSide());
  return { mode, expanded: mode === 'expanded', width };
}

export const isExpandedNow = () => isExpanded(windowSize().width, deviceShortestSide());

/** Whether turning the screen can make room for two panes. */
export const isTabletNow = () => deviceShortestSide() >= TABLET_MIN_SHORTEST_SIDE;

export const useIsTablet = () => useSyncExternalStore(onResize, isTabletNow, isTabletNow);

/** Like `useBreakpoint().expanded`, but draws again only when the layout flips, not at every width. */
export const useExpanded = () => useSyncExternalStore(onResize, isExpandedNow, isExpandedNow);
