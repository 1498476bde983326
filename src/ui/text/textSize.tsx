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
}

const levelChoice = {
  key: 'text.scale',
  tag: 'textScale',
  initial: DEFAULT_TEXT_SIZE,
  isValid: isTextSizeLevel,
};

const TextSizeContext = createContext<TextSizeState>({
  level: DEFAULT_TEXT_SIZE,
  setLevel() {},
  factor: 1,
});

export function TextScaleProvider({ children }: { children: ReactNode }) {
  const [level, setLevel] = useStoredChoice(levelChoice);
  const state = useMemo(
    () => ({ level, setLevel, factor: TEXT_SCALE_FACTOR[level] ?? 1 }),
    [level, setLevel],
  );
  return <TextSizeContext value={state}>{children}</TextSizeContext>;
}

export const useTextSize = () => useContext(TextSizeContext);

export const useTextScaleFactor = () => useTextSize().factor;

export const useMaxFontMultiplier = () => maxOsMultiplier(useTextScaleFactor());

const { size, sizeExpanded } = theme.font;
const scales = new Map<number, { compact: TypeScale; expanded: TypeScale }>();

/** Every text asks for its scale, so each of the few there are is worked out once. */
function scalesFor(factor: number) {
  let pair = scales.get(factor);
  if (!pair) {
    pair = {
      compact: scaleTypeScale(size, factor),
      expanded: scaleTypeScale(sizeExpanded, factor),
    };
    scales.set(factor, pair);
  }
  return pair;
}

export function useTypeScale(): TypeScale {
  const { compact, expanded } = scalesFor(useTextScaleFactor());
  return useExpanded() ? expanded : compact;
}
