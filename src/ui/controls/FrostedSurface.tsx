import { createContext, use, type ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';

import { Blur } from '@/platform/blur';

import { useTheme } from '../theme';

/** The blur of the header and composer bands. */
export const BAND_BLUR = 75;

const FADE_LENGTH = 6;

/** What lies behind a surface on another one is blurred already, and each blur costs frames while it scrolls. */
const OnFrostContext = createContext(false);

interface FrostedSurfaceProps {
  style?: StyleProp<ViewStyle>;
  contentStyle?: StyleProp<ViewStyle>;
  children?: ReactNode;
  intensity?: number;
  /** The edge along which the blur fades out: "bottom" for a band at the top of the screen. */
  fade?: 'top' | 'bottom';
}

export function FrostedSurface({
  style,
  contentStyle,
  children,
  intensity = 40,
  fade,
}: FrostedSurfaceProps) {
  const { color, scheme } = useTheme();
  const isOnFrost = use(OnFrostContext);
  return (
    <View style={[!fade && styles.clip, style]}>
      <View pointerEvents="none" style={[StyleSheet.absoluteFill, fade && styles.clip]}>
        {isOnFrost ? (
          <View style={[styles.sheen, { backgroundColor: color.surface }]} />
        ) : (
          <Blur
            intensity={intensity}
            tint={scheme}
            fill={color.surface}
            fade={fade}
            fadeLength={FADE_LENGTH}
          />
        )}
      </View>
      {children !== undefined && (
        <OnFrostContext value>
          <View style={contentStyle}>{children}</View>
        </OnFrostContext>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  clip: { overflow: 'hidden' },
  sheen: { flex: 1, opacity: 0.4 },
});
