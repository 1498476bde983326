// Import the two sets by file: the package's root would bundle every icon font it has.
import Feather from '@expo/vector-icons/Feather';
import Ionicons from '@expo/vector-icons/Ionicons';
import { StyleSheet, Text, type StyleProp, type TextStyle } from 'react-native';

import { useTheme, type ThemeColorName } from '../theme';

export type IconName = keyof typeof Feather.glyphMap;
export type IoniconName = keyof typeof Ionicons.glyphMap;

/** To be loaded before the first screen, so that no icon appears late. */
export const iconFonts = { ...Feather.font, ...Ionicons.font };

interface GlyphProps {
  size: number;
  color?: ThemeColorName;
  style?: StyleProp<TextStyle>;
  /** For an icon that says what no text beside it does. */
  label?: string;
}

/** A text like any other: the package's own components take several times as long to draw. */
const useGlyph = (fontFamily: string, glyph: string | number, props: GlyphProps) => {
  const { size, color = 'ink', style, label } = props;
  const { color: colors } = useTheme();
  const box = { width: size, height: size, lineHeight: size, fontSize: size, color: colors[color] };
  return (
    <Text
      {...(label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true })}
      allowFontScaling={false}
      selectable={false}
      style={[styles.glyph, { fontFamily }, box, style]}
    >
      {String.fromCodePoint(Number(glyph))}
    </Text>
  );
};

/** A glyph of the line-icon set that the whole app draws with. */
export const Icon = ({ name, ...glyph }: GlyphProps & { name: IconName }) =>
  useGlyph('feather', Feather.glyphMap[name], glyph);

/** The second set, for what the first one lacks: delivery marks, filled glyphs on media. */
export const Ionicon = ({ name, ...glyph }: GlyphProps & { name: IoniconName }) =>
  useGlyph('ionicons', Ionicons.glyphMap[name], glyph);

const styles = StyleSheet.create({
  glyph: { textAlign: 'center', fontWeight: 'normal', fontStyle: 'normal' },
});
