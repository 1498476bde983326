import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useWindowSize } from '@/platform/windowSize';

import { useThemedStyles, type ThemeTokens } from '../theme';
import { ReactionBar } from './ReactionBar';
import { hasBody, SheetBody } from './SheetBody';
import type { SheetFrameProps } from './SheetOverlay';

export function CenteredCard({ host, state, request, motion }: SheetFrameProps) {
  const styles = useThemedStyles(createStyles);
  const window = useWindowSize();
  const insets = useSafeAreaInsets();
  const { progress, scaleFrom } = motion;
  const appear = useAnimatedStyle(() => ({
    opacity: progress.get(),
    transform: [{ scale: scaleFrom + (1 - scaleFrom) * progress.get() }],
  }));

  return (
    <View
      style={[
        styles.place,
        { paddingTop: insets.top, paddingBottom: insets.bottom },
        state.closing && styles.closing,
      ]}
    >
      <Animated.View
        id="zl-action-sheet"
        style={[
          styles.card,
          { maxHeight: window.height * 0.9 - insets.top - insets.bottom },
          appear,
        ]}
        onLayout={({ nativeEvent }) => motion.onMeasured(nativeEvent.layout.height)}
      >
        <ReactionBar reactions={request.reactions} host={host} style={styles.reactions} />
        {hasBody(request) && (
          <View style={styles.body}>
            <SheetBody request={request} host={host} />
          </View>
        )}
      </Animated.View>
    </View>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    place: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      pointerEvents: 'box-none',
    },
    closing: { pointerEvents: 'none' },
    card: { width: '100%', maxWidth: 420 },
    reactions: { alignSelf: 'center', marginBottom: space.sm },
    body: {
      flexShrink: 1,
      paddingTop: space.lg,
      backgroundColor: color.surface,
      borderRadius: radius.pill,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: color.border,
    },
  });
