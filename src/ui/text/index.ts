export { Text } from './Text';
export type { TextProps, TextVariant } from './Text';
export {
  TextScaleProvider,
  useMaxFontMultiplier,
  useTextScaleFactor,
  useTextSize,
  useTypeScale,
} from './textSize';
export type { TextSizeState } from './textSize';
export {
  DEFAULT_TEXT_SIZE,
  isTextSizeLevel,
  MAX_TOTAL_SCALE,
  maxOsMultiplier,
  scaleTypeScale,
  TEXT_SCALE_FACTOR,
} from './typeScale';
export type { TextSizeLevel } from './typeScale';
