import type { Theme } from 'expo-router';

import { useTheme } from '@/ui/theme';

const font = (fontWeight: '400' | '500' | '600' | '700') => ({ fontFamily: 'System', fontWeight });

const fonts = { regular: font('400'), medium: font('500'), bold: font('600'), heavy: font('700') };

/** What the navigator draws by itself: headers, bars, and the ground under screens that slide in. */
export const useNavigationTheme = (): Theme => {
  const { color, scheme } = useTheme();
  return {
    dark: scheme === 'dark',
    colors: {
      primary: color.accent,
      background: color.bg,
      card: color.surface,
      text: color.ink,
      border: color.border,
      notification: color.accentBlueFill,
    },
    fonts,
  };
};
