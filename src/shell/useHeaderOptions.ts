import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useTypeScale } from '@/ui/text';
import { useTheme } from '@/ui/theme';

/** The height of the phone's own headers, which the browser and the tabs take over. */
export const HEADER_HEIGHT = 56;

/** How the headers of the signed-in screens look. */
export const useHeaderOptions = () => {
  const { color, font } = useTheme();
  const { h } = useTypeScale();
  const { top } = useSafeAreaInsets();
  return {
    headerStyle: { backgroundColor: color.surface, height: HEADER_HEIGHT + top },
    headerShadowVisible: false,
    headerTintColor: color.ink,
    headerTitleStyle: { color: color.ink, fontSize: h, fontWeight: font.weight.bold },
  };
};
