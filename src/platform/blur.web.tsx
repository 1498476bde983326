import { BlurView } from 'expo-blur';
import { Fragment } from 'react';
import { View, type ViewStyle } from 'react-native';

import type { BlurProps } from './blur.types';

export const BlurScene = Fragment;
export const BlurBackdrop = View;

/** Near its own edges a browser blurs badly or not at all: they lie outside of what the parent shows. */
const MARGIN = 40;
/** On an emulated dense screen nothing is blurred by what begins far above the window. */
const NEAR_THE_TOP = { top: -8 };

export function Blur({ intensity, tint, fade, fadeLength }: BlurProps) {
  // On the blurring element itself, since a masked parent would hide the page from the blur.
  const mask = fade && {
    maskImage: `linear-gradient(to ${fade === 'top' ? 'bottom' : 'top'}, transparent ${MARGIN}px, black ${MARGIN + fadeLength}px)`,
  };
  return (
    <BlurView
      intensity={intensity}
      tint={tint}
      style={[
        { position: 'absolute', inset: -MARGIN },
        fade !== 'top' && NEAR_THE_TOP,
        mask as ViewStyle,
      ]}
    />
  );
}
