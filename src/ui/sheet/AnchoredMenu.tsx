import { useEffect, useState } from 'react';
import { StyleSheet, View, type LayoutChangeEvent } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import type { Rect, Size } from '@/lib/geometry';
import { useWindowSize } from '@/platform/windowSize';

import { MenuCard, useMovingBox } from './MenuCard';
import {
  calculateMenuLayout,
  MENU_MAX_WIDTH,
  menuSafeArea,
  pinMenu,
  type MenuLayout,
} from './menuGeometry';
import { ReactionBar } from './ReactionBar';
import { hasBody, SheetBody } from './SheetBody';
import type { SheetFrameProps } from './SheetOverlay';
import type { SheetRequest } from './types';
import { useVisualViewport } from './useVisualViewport';
import { useExpanded } from '../layout/breakpoint';

const NO_SIZE: Size = { width: 0, height: 0 };

export function AnchoredMenu({ host, state, request, motion }: SheetFrameProps) {
  const window = useWindowSize();
  const safe = menuSafeArea(window, useVisualViewport(), useSafeAreaInsets());
  const [bodySize, setBodySize] = useState(hasBody(request) ? undefined : NO_SIZE);
  const [barSize, setBarSize] = useState<Size>();
  const layout = useMenuLayout(request, safe, bodySize, barSize);

  useEffect(() => {
    if (layout && !request.pinAt) {
      host.placedAt({ rect: layout.menu, placement: layout.placement });
    }
  });

  const { progress, scaleFrom, morphMs } = motion;
  const box = useMovingBox(layout?.menu, morphMs);
  const appear = useAnimatedStyle(() => ({
    opacity: box.get().width > 0 ? progress.get() : 0,
    transform: [{ scale: scaleFrom + (1 - scaleFrom) * progress.get() }],
  }));

  const measure = (setSize: typeof setBodySize) => (event: LayoutChangeEvent) => {
    const { width, height } = event.nativeEvent.layout;
    setSize((size) => (size?.width === width && size.height === height ? size : { width, height }));
    motion.onMeasured(height);
  };

  return (
    <>
      <View
        style={[
          styles.barPlace,
          { width: safe.width, left: layout?.reactions?.x, top: layout?.reactions?.y },
          state.closing && styles.closing,
        ]}
      >
        <Animated.View style={appear}>
          <ReactionBar reactions={request.reactions} host={host} onLayout={measure(setBarSize)} />
        </Animated.View>
      </View>
      {hasBody(request) && (
        <MenuCard
          id="zl-action-sheet"
          box={box}
          appear={appear}
          origin={layout?.transformOrigin}
          width={Math.min(MENU_MAX_WIDTH, safe.width)}
          maxHeight={layout?.maxHeight}
          contentKey={state.session}
          onContentLayout={measure(setBodySize)}
        >
          <SheetBody request={request} host={host} inMenu />
        </MenuCard>
      )}
    </>
  );
}

/** None until everything that the menu consists of has been measured. */
function useMenuLayout(
  { anchor, pinAt, reactions }: SheetRequest,
  safe: Rect,
  body?: Size,
  bar?: Size,
): MenuLayout | undefined {
  const expanded = useExpanded();
  if (!anchor) return undefined;
  if (pinAt) return pinMenu(pinAt, body ?? pinAt.rect, safe);
  const needsBar = !!reactions?.items.length;
  if (!body || (needsBar && !bar)) return undefined;
  return calculateMenuLayout({
    anchor: { x: anchor.x, y: anchor.y, width: anchor.width ?? 0, height: anchor.height ?? 0 },
    avoid: anchor.avoid,
    safe,
    menu: body,
    reactions: needsBar ? bar : undefined,
    outgoing: anchor.outgoing,
    platform: expanded ? 'desktop' : 'mobile',
    stacked: expanded,
  });
}

const styles = StyleSheet.create({
  closing: { pointerEvents: 'none' },
  barPlace: { position: 'absolute', alignItems: 'flex-start', pointerEvents: 'box-none' },
});
