// Only the two fonts and what stands where in them: the package's components aren't needed.
import featherFont from '@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/Feather.ttf';
import feather from '@expo/vector-icons/build/vendor/react-native-vector-icons/glyphmaps/Feather.json';
import { StyleSheet, type StyleProp, type TextStyle } from 'react-native';

import { Text } from '@/platform/Text';

import { useTheme, type ThemeColorName } from '../theme';
import ionicons from './ionicons.json';
import ioniconsFont from './ionicons.ttf';

export type IconName = keyof typeof feather;
export type IoniconName = keyof typeof ionicons;

/** To be loaded before the first screen, so that no icon appears late. */
export const iconFonts = { feather: featherFont, ionicons: ioniconsFont };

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
  useGlyph('feather', feather[name], glyph);

/** The second set, for what the first one lacks: delivery marks, filled glyphs on media. */
export const Ionicon = ({ name, ...glyph }: GlyphProps & { name: IoniconName }) =>
  useGlyph('ionicons', ionicons[name], glyph);

const styles = StyleSheet.create({
  glyph: { textAlign: 'center', fontWeight: 'normal', fontStyle: 'normal' },
});
