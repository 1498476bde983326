import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { scheduleOnRN } from 'react-native-worklets';

import { cancelPress } from '@/platform/cancelPress';
import { useWindowSize } from '@/platform/windowSize';

import { useThemedStyles, type ThemeTokens } from '../theme';
import { SHEET_DRAG_ACTIVATION, sheetDragOffset, shouldDismissSheet, SPRING_BACK } from './motion';
import { ReactionBar } from './ReactionBar';
import { hasBody, SheetBody } from './SheetBody';
import type { SheetFrameProps } from './SheetOverlay';

/** The top of the sheet, where a drag moves it even when a list in it has been scrolled. */
const GRIP_HEIGHT = 24;

export function BottomSheet({ host, state, request, motion }: SheetFrameProps) {
  const styles = useThemedStyles(createStyles);
  const window = useWindowSize();
  const insets = useSafeAreaInsets();
  const { progress, drag, height } = motion;
  const textScroll = useSharedValue(0);
  const listScroll = useSharedValue(0);

  const { session } = state;
  const { cancel } = host;
  const pan = Gesture.Pan()
    .enabled(!state.closing)
    .maxPointers(1)
    .activeOffsetY(SHEET_DRAG_ACTIVATION)
    .onTouchesDown(({ allTouches }, gesture) => {
      const scrolled = textScroll.get() > 0 || listScroll.get() > 0;
      if (scrolled && allTouches[0].y > GRIP_HEIGHT) gesture.fail();
    })
    .onStart(() => cancelPress())
    .onUpdate(({ translationY }) => drag.set(sheetDragOffset(translationY)))
    .onEnd(({ velocityY }, completed) => {
      if (completed && shouldDismissSheet(drag.get(), velocityY, height.get())) {
        scheduleOnRN(cancel, session);
      } else {
        drag.set(withSpring(0, SPRING_BACK));
      }
    });

  const slide = useAnimatedStyle(() => ({
    opacity: height.get() > 0 ? 1 : 0,
    transform: [{ translateY: (1 - progress.get()) * height.get() + drag.get() }],
  }));

  return (
    <View style={[styles.place, state.closing && styles.closing]}>
      <GestureDetector gesture={pan}>
        <Animated.View
          id="zl-action-sheet"
          style={[styles.sheet, { maxHeight: window.height - insets.top - GRIP_HEIGHT }, slide]}
          onLayout={({ nativeEvent }) => motion.onMeasured(nativeEvent.layout.height)}
        >
          <ReactionBar reactions={request.reactions} host={host} style={styles.reactions} />
          {hasBody(request) ? (
            <View style={[styles.body, { paddingBottom: insets.bottom }]}>
              <View style={styles.grip}>
                <View style={styles.handle} />
              </View>
              <View style={styles.apron} />
              <SheetBody
                request={request}
                host={host}
                textScroll={textScroll}
                listScroll={listScroll}
              />
            </View>
          ) : (
            <View style={[styles.barAlone, { height: insets.bottom }]} />
          )}
        </Animated.View>
      </GestureDetector>
    </View>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    place: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'flex-end',
      pointerEvents: 'box-none',
    },
    closing: { pointerEvents: 'none' },
    sheet: { width: '100%', maxWidth: 480 },
    reactions: { alignSelf: 'center', marginBottom: space.sm },
    body: {
      flexShrink: 1,
      backgroundColor: color.surface,
      borderTopLeftRadius: radius.pill,
      borderTopRightRadius: radius.pill,
    },
    /** Shows when the sheet is pulled up from the window's edge. */
    apron: {
      position: 'absolute',
      top: '50%',
      bottom: -200,
      left: 0,
      right: 0,
      backgroundColor: color.surface,
    },
    barAlone: { marginBottom: space.sm },
    grip: { height: GRIP_HEIGHT, alignItems: 'center', paddingTop: space.sm },
    handle: { width: 36, height: 4, borderRadius: radius.full, backgroundColor: color.border },
  });
