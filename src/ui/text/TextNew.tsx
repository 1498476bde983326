/*
 * Draws text with React Native's own `Text`, taking colour and weight from the theme and size from
 * the text size context. Its props are those of `Text`, but the weight is regular for each variant
 * unless the caller passes one.
 */
import { StyleSheet, Text as PlatformText, type TextStyle } from 'react-native';

import { useTheme } from '../theme';
import type { TextProps } from './Text';
import { useTextSize } from './textSize';
import { maxOsMultiplier, scaleSize } from './typeScale';

const looks = new Map<string, TextStyle>();
const lookOf = (color: string, fontSize: number, fontWeight: TextStyle['fontWeight']) => {
  const key = `${color} ${fontSize} ${fontWeight}`;
  let look = looks.get(key);
  // A style is registered once per colour, size and weight, then shared by all texts that look
  // alike.
  if (!look) {
    const sheet = StyleSheet.create({
      text: { color, fontSize, fontWeight, includeFontPadding: false },
    });
    looks.set(key, (look = sheet.text));
  }
  return look;
};

export function TextNew({
  variant = 'body',
  weight = 'regular',
  muted = false,
  color = muted ? 'textMuted' : 'ink',
  size,
  style,
  ...rest
}: TextProps) {
  const theme = useTheme();
  const { scale, factor } = useTextSize();
  const fontSize = size === undefined ? scale[variant] : scaleSize(size, factor);
  // Props in `rest` may replace the multiplier; the caller's `style` comes last and wins over the
  // look.
  return (
    <PlatformText
      maxFontSizeMultiplier={maxOsMultiplier(factor)}
      {...rest}
      style={[lookOf(theme.color[color], fontSize, theme.font.weight[weight]), style]}
    />
  );
}
