import '@/platform/phoneFont';

import { StyleSheet, type TextProps as PlatformTextProps, type TextStyle } from 'react-native';

import { Text as PlatformText } from '@/platform/Text';

import { useTheme, type FontWeightName, type ThemeColorName } from '../theme';
import { useTextSize } from './textSize';
import { maxOsMultiplier, scaleSize } from './typeScale';

const defaultWeight = {
  h: 'semibold',
  title: 'semibold',
  body: 'regular',
  preview: 'regular',
  caption: 'regular',
} as const;

export type TextVariant = keyof typeof defaultWeight;

export interface TextProps extends PlatformTextProps {
  variant?: TextVariant;
  weight?: FontWeightName;
  color?: ThemeColorName;
  muted?: boolean;
  /** Replaces the variant's size. It grows with the user's text size, not with the layout. */
  size?: number;
}

const looks = new Map<string, TextStyle>();

/** There are few, and a style from a sheet is drawn in half the time of one that each text makes anew. */
const lookOf = (color: string, fontSize: number, fontWeight: TextStyle['fontWeight']) => {
  const key = `${color} ${fontSize} ${fontWeight}`;
  let look = looks.get(key);
  if (!look) {
    // Android's extra room above and below the letters pushes short labels off centre.
    const text = { color, fontSize, fontWeight, includeFontPadding: false };
    look = StyleSheet.create({ text }).text;
    looks.set(key, look);
  }
  return look;
};

export function Text({
  variant = 'body',
  weight = defaultWeight[variant],
  muted = false,
  color = muted ? 'textMuted' : 'ink',
  size,
  style,
  ...rest
}: TextProps) {
  const theme = useTheme();
  const { scale, factor } = useTextSize();
  const fontSize = size === undefined ? scale[variant] : scaleSize(size, factor);
  return (
    <PlatformText
      maxFontSizeMultiplier={maxOsMultiplier(factor)}
      {...rest}
      style={[lookOf(theme.color[color], fontSize, theme.font.weight[weight]), style]}
    />
  );
}
