import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useFontScale } from '@/platform/fontScale';
import { useMaxFontMultiplier, useTextScaleFactor } from '@/ui/text';
import { theme } from '@/ui/theme';

/** Of the bar with the name and the state of the call, while text has its usual size. */
const TOP_BAR_HEIGHT = 40;

/** How far a stage keeps clear of the name above it and the controls below, which are 0 high until measured. */
export const chromePadding = (
  insets: { top: number; bottom: number },
  controlsHeight: number,
  topBarHeight = TOP_BAR_HEIGHT,
) => ({
  paddingTop: insets.top + theme.space.xl + topBarHeight,
  paddingBottom: insets.bottom + theme.space.xl + controlsHeight + theme.space.md,
});

/** Grows with the user's text. */
export const useTopBarHeight = () => {
  const fontScale = useFontScale();
  const scale = useTextScaleFactor() * Math.min(fontScale, useMaxFontMultiplier());
  return TOP_BAR_HEIGHT * Math.max(1, scale);
};

/** What keeps a stage clear of the call's name above it and of the controls below. */
export const useChromePadding = (controlsHeight: number) =>
  chromePadding(useSafeAreaInsets(), controlsHeight, useTopBarHeight());
