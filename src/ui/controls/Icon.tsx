// Import the two sets by file: the package's root would bundle every icon font it has.
import Feather from '@expo/vector-icons/Feather';
import Ionicons from '@expo/vector-icons/Ionicons';
import type { StyleProp, TextStyle } from 'react-native';

import { useTheme, type ThemeColorName } from '../theme';

export type IconName = keyof typeof Feather.glyphMap;
export type IoniconName = keyof typeof Ionicons.glyphMap;

/** To be loaded before the first screen, so that no icon appears late. */
export const iconFonts = { ...Feather.font, ...Ionicons.font };

interface GlyphProps {
  size: number;
  color?: ThemeColorName;
  style?: StyleProp<TextStyle>;
}

function useGlyphProps({ size, color = 'ink', style }: GlyphProps) {
  const { color: colors } = useTheme();
  const box = { width: size, height: size, lineHeight: size, textAlign: 'center' } as const;
  return { size, color: colors[color], style: [box, style], 'aria-hidden': true };
}

/** A glyph of the line-icon set that the whole app draws with. */
export function Icon({ name, ...glyph }: GlyphProps & { name: IconName }) {
  return <Feather name={name} {...useGlyphProps(glyph)} />;
}

/** The second set, for what the first one lacks: delivery marks, filled glyphs on media. */
export function Ionicon({ name, ...glyph }: GlyphProps & { name: IoniconName }) {
  return <Ionicons name={name} {...useGlyphProps(glyph)} />;
}
