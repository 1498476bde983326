import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';

import { Blur } from '@/platform/blur';

import { useTheme } from '../theme';

/** The blur of the header and composer bands. */
export const BAND_BLUR = 75;

const FADE_LENGTH = 6;

export interface FrostedSurfaceProps {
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
  return (
    <View style={[!fade && styles.clip, style]}>
      <View pointerEvents="none" style={[StyleSheet.absoluteFill, fade && styles.clip]}>
        <Blur
          intensity={intensity}
          tint={scheme}
          fill={color.surface}
          fade={fade}
          fadeLength={FADE_LENGTH}
        />
      </View>
      {children !== undefined && <View style={contentStyle}>{children}</View>}
    </View>
  );
}

const styles = StyleSheet.create({ clip: { overflow: 'hidden' } });
