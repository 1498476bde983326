import '@/platform/phoneFont';

import { Text as PlatformText, type TextProps as PlatformTextProps } from 'react-native';

import { useTheme, type FontWeightName, type ThemeColorName } from '../theme';
import { useMaxFontMultiplier, useTextScaleFactor, useTypeScale } from './textSize';
import { scaleSize } from './typeScale';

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
  const scale = useTypeScale();
  const factor = useTextScaleFactor();
  const maxMultiplier = useMaxFontMultiplier();

  return (
    <PlatformText
      maxFontSizeMultiplier={maxMultiplier}
      {...rest}
      style={[
        {
          color: theme.color[color],
          fontSize: size === undefined ? scale[variant] : scaleSize(size, factor),
          fontWeight: theme.font.weight[weight],
          // Android's extra room above and below the letters pushes short labels off centre.
          includeFontPadding: false,
        },
        style,
      ]}
    />
  );
}
