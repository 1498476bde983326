import type { TypeScale } from '../theme';

export const TEXT_SCALE_FACTOR = { normal: 1, large: 1.15, xlarge: 1.3 };

export type TextSizeLevel = keyof typeof TEXT_SCALE_FACTOR;

export const DEFAULT_TEXT_SIZE: TextSizeLevel = 'normal';

/** The app's factor times the phone's own font scale never passes this. */
export const MAX_TOTAL_SCALE = 1.7;

export const isTextSizeLevel = (value: unknown): value is TextSizeLevel =>
  typeof value === 'string' && Object.hasOwn(TEXT_SCALE_FACTOR, value);

/** How much the phone's font scale may still enlarge a text. */
export const maxOsMultiplier = (factor: number) => Math.max(1, MAX_TOTAL_SCALE / factor);

export const scaleSize = (size: number, factor: number) =>
  factor === 1 ? size : Math.round(size * factor);

export const scaleTypeScale = (scale: TypeScale, factor: number): TypeScale =>
  factor === 1
    ? scale
    : {
        caption: scaleSize(scale.caption, factor),
        preview: scaleSize(scale.preview, factor),
        body: scaleSize(scale.body, factor),
        title: scaleSize(scale.title, factor),
        h: scaleSize(scale.h, factor),
        message: scaleSize(scale.message, factor),
      };
