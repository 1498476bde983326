import { useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useMaxFontMultiplier, useTextScaleFactor } from '@/ui/text';

import { chromePadding, TOP_BAR_HEIGHT } from './modes';

/** Grows with the user's text. */
export const useTopBarHeight = () => {
  const { fontScale } = useWindowDimensions();
  const scale = useTextScaleFactor() * Math.min(fontScale, useMaxFontMultiplier());
  return TOP_BAR_HEIGHT * Math.max(1, scale);
};

/** What keeps a stage clear of the call's name above it and of the controls below. */
export const useChromePadding = (controlsHeight: number) =>
  chromePadding(useSafeAreaInsets(), controlsHeight, useTopBarHeight());
