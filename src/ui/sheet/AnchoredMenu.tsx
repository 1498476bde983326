import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import {
  ScrollView,
  StyleSheet,
  useWindowDimensions,
  View,
  type LayoutChangeEvent,
} from 'react-native';
import Animated, {
  FadeIn,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useExpanded } from '../layout/breakpoint';
import { useThemedStyles, type ThemeTokens } from '../theme';
import {
  calculateMenuLayout,
  MENU_MAX_WIDTH,
  MENU_MIN_WIDTH,
  menuSafeArea,
  pinMenu,
  type MenuLayout,
  type Rect,
  type Size,
} from './menuGeometry';
import { ReactionBar } from './ReactionBar';
import { hasBody, SheetBody } from './SheetBody';
import type { SheetFrameProps } from './SheetOverlay';
import type { SheetRequest } from './types';
import { easeOut } from './useSheetMotion';
import { useVisualViewport } from './useVisualViewport';

const NO_SIZE: Size = { width: 0, height: 0 };
const NOWHERE: Rect = { x: 0, y: 0, ...NO_SIZE };

export function AnchoredMenu({ host, state, request, motion }: SheetFrameProps) {
  const styles = useThemedStyles(createStyles);
  const window = useWindowDimensions();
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
  const place = useAnimatedStyle(() => {
    const { x, y, width, height } = box.get();
    return { left: x, top: y, width, height };
  });

  const measure = (setSize: typeof setBodySize) => (event: LayoutChangeEvent) => {
    const { width, height } = event.nativeEvent.layout;
    setSize((size) => (size?.width === width && size.height === height ? size : { width, height }));
    motion.onMeasured(height);
  };

  const origin = layout?.transformOrigin ?? NOWHERE;
  const menuWidth = Math.min(MENU_MAX_WIDTH, safe.width);
  return (
    <>
      <View
        style={[
          styles.barPlace,
          { width: safe.width, left: layout?.reactions?.x, top: layout?.reactions?.y },
        ]}
      >
        <Animated.View style={appear}>
          <ReactionBar reactions={request.reactions} host={host} onLayout={measure(setBarSize)} />
        </Animated.View>
      </View>
      {hasBody(request) && (
        <Animated.View
          id="zl-action-sheet"
          style={[
            styles.menu,
            { transformOrigin: `${origin.x * 100}% ${origin.y * 100}%` },
            place,
            appear,
          ]}
        >
          {/* As wide as a menu may be, whatever the box is just now: so the content finds its own size. */}
          <ScrollView
            bounces={false}
            overScrollMode="never"
            showsVerticalScrollIndicator={false}
            style={[styles.content, { width: menuWidth, maxHeight: layout?.maxHeight }]}
            contentContainerStyle={styles.contentStart}
          >
            <Animated.View
              key={state.session}
              entering={request.pinAt && morphMs > 0 ? FadeIn.duration(morphMs) : undefined}
              style={[styles.body, { minWidth: Math.min(MENU_MIN_WIDTH, menuWidth) }]}
              onLayout={measure(setBodySize)}
            >
              <SheetBody request={request} host={host} inMenu />
            </Animated.View>
          </ScrollView>
        </Animated.View>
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

/** Where the menu is: there at once at first, then gliding to each new place and size. */
function useMovingBox(target: Rect | undefined, duration: number) {
  const box = useSharedValue(NOWHERE);
  const placed = useRef(false);
  const { x, y, width, height } = target ?? NOWHERE;
  useLayoutEffect(() => {
    if (width === 0) return;
    const next = { x, y, width, height };
    box.set(placed.current && duration > 0 ? withTiming(next, easeOut(duration)) : next);
    placed.current = true;
  }, [box, duration, x, y, width, height]);
  return box;
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    barPlace: { position: 'absolute', alignItems: 'flex-start', pointerEvents: 'box-none' },
    menu: {
      position: 'absolute',
      overflow: 'hidden',
      backgroundColor: color.surface,
      borderRadius: radius.pill,
    },
    content: { position: 'absolute', left: 0, top: 0 },
    contentStart: { alignItems: 'flex-start' },
    body: { paddingTop: space.sm },
  });
