/*
 * Turns the stored text size level and the window layout into one shared state: the level, its
 * factor and the sizes already multiplied. The provider computes it and the hooks below only read
 * parts of it from the context.
 */
import { createContext, useContext, useMemo, type ReactNode } from 'react';

import { useExpanded } from '../layout/breakpoint';
import { theme, type TypeScale } from '../theme';
import { useStoredChoice } from '../useStoredChoice';
import {
  DEFAULT_TEXT_SIZE,
  isTextSizeLevel,
  maxOsMultiplier,
  scaleTypeScale,
  TEXT_SCALE_FACTOR,
  type TextSizeLevel,
} from './typeScale';

export interface TextSizeState {
  level: TextSizeLevel;
  setLevel: (level: TextSizeLevel) => void;
  factor: number;
  /** For the present layout. */
  scale: TypeScale;
}

const levelChoice = {
  key: 'text.scale',
  tag: 'textScale',
  initial: DEFAULT_TEXT_SIZE,
  isValid: isTextSizeLevel,
};

const { size, sizeExpanded } = theme.font;

/**
 * What texts get without a provider: unscaled sizes of the narrow layout, and a setter that does
 * nothing.
 */
const TextSizeContext = createContext<TextSizeState>({
  level: DEFAULT_TEXT_SIZE,
  setLevel() {},
  factor: 1,
  scale: size,
});

/** It works everything out once: a screen has hundreds of texts that ask. */
export function TextScaleProvider({ children }: { children: ReactNode }) {
  const [level, setLevel] = useStoredChoice(levelChoice);
  const isExpanded = useExpanded();
  // The object stays the same until the level or the layout changes, so other renders of the
  // provider don't redraw its readers.
  const state = useMemo(() => {
    const factor = TEXT_SCALE_FACTOR[level] ?? 1;
    // Expanded body text at `large`: 14 * 1.15 = 16.1, drawn at 16.
    const scale = scaleTypeScale(isExpanded ? sizeExpanded : size, factor);
    return { level, setLevel, factor, scale };
  }, [level, setLevel, isExpanded]);
  return <TextSizeContext value={state}>{children}</TextSizeContext>;
}

export const useTextSize = () => useContext(TextSizeContext);

export const useTextScaleFactor = () => useTextSize().factor;

export const useMaxFontMultiplier = () => maxOsMultiplier(useTextScaleFactor());

export const useTypeScale = () => useTextSize().scale;
