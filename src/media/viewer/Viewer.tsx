import { startTransition, useContext, useDeferredValue, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';

import { PageScroller } from '@/platform/lists/PageScroller';
import { useWindowSize } from '@/platform/windowSize';
import { useTheme } from '@/ui/theme';
import { ClosingContext } from '@/ui/window/openWindows';
import { recoverAudioSession } from '@/voice/audioSession';

import { draggedLook } from './dismiss';
import type { MediaViewerProps } from './MediaViewer';
import { useDismissDrag } from './useDismissDrag';
import { useZoom } from './useZoom';
import { ViewerControls } from './ViewerControls';
import { ViewerPage } from './ViewerPage';

/** What lies in the viewer's window: the backdrop, the pages, and the controls above them. */
export function Viewer({ items, initialIndex, onClose }: MediaViewerProps) {
  const { color } = useTheme();
  const { width, height } = useWindowSize();
  const isClosing = useContext(ClosingContext);
  const [page, setPage] = useState(initialIndex);
  const drawn = useDrawnPages(initialIndex, items.length);
  const item = items[page];
  const isVideo = item.type === 'video' && !!(item.localUri ?? item.url);

  // Players of videos leave the phone's sound as they like it. Putting it back silences a voice message, so
  // that nobody does it who has only looked at photos.
  useEffect(() => (isVideo ? () => void recoverAudioSession() : undefined), [isVideo]);

  // The photo comes first.
  const hasControls = useDeferredValue(true, false);

  const zoom = useZoom(!isVideo);
  const { dragY, gesture } = useDismissDrag(zoom.scale, onClose);
  const { x, y, scale } = zoom;

  const backdrop = useAnimatedStyle(() => ({
    opacity: draggedLook(dragY.get(), height).backdrop,
  }));
  const pager = useAnimatedStyle(() => ({
    transform: [
      { translateX: x.get() },
      { translateY: y.get() + dragY.get() },
      { scale: scale.get() * draggedLook(dragY.get(), height).scale },
    ],
  }));

  return (
    <View style={styles.fill}>
      <Animated.View style={[styles.backdrop, { backgroundColor: color.scrim }, backdrop]} />
      <GestureDetector gesture={Gesture.Simultaneous(zoom.gesture, gesture)} touchAction="pan-x">
        <View style={styles.fill} collapsable={false}>
          <Animated.View style={[styles.fill, pager]}>
            <PageScroller
              count={items.length}
              page={page}
              pageWidth={width}
              drawn={drawn.pages}
              renderPage={(index) =>
                drawn.hasContent(index) && (
                  <ViewerPage
                    item={items[index]}
                    isActive={index === page && !isClosing}
                    isEnlarged={index === page && zoom.zoomed}
                  />
                )
              }
              isLocked={zoom.zoomed || zoom.isHeld}
              onPass={drawn.setMiddle}
              onSettle={setPage}
            />
          </Animated.View>
        </View>
      </GestureDetector>
      {hasControls && (
        <ViewerControls items={items} page={page} isZoomed={zoom.zoomed} onClose={onClose} />
      )}
    </View>
  );
}

/** The window fades in meanwhile, and nobody is as fast as that with a swipe. */
const OPENING_MS = 300;

/** The page in view and its neighbours, which are empty at first, so that it is there at once. */
const useDrawnPages = (first: number, count: number) => {
  const [middle, setMiddle] = useState(first);
  const [hasNeighbours, setNeighbours] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => startTransition(() => setNeighbours(true)), OPENING_MS);
    return () => clearTimeout(timer);
  }, []);
  return {
    pages: [middle - 1, middle, middle + 1].filter((page) => page >= 0 && page < count),
    hasContent: (page: number) => hasNeighbours || page === middle,
    // Drawing them must not hold up the swipe.
    setMiddle: (page: number) => startTransition(() => setMiddle(page)),
  };
};

const styles = StyleSheet.create({
  fill: { flex: 1 },
  backdrop: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
