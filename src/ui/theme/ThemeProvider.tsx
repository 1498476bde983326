/*
 * Decides which of the two token sets the app shows, and hands it out through a context. The
 * stored mode wins when it is light or dark; otherwise the phone's scheme, followed live, decides.
 * `useThemedStyles` builds on the result and keeps one style object per factory and theme. The
 * hooks also work without a provider and then answer with the light theme.
 */
import { createContext, useContext, useEffect, useMemo, useState, type ReactNode } from 'react';
import { Appearance, AppState } from 'react-native';

import { useStoredChoice } from '../useStoredChoice';
import { darkTheme, theme, type Scheme, type ThemeTokens } from './tokens';

export type ThemeMode = 'system' | 'light' | 'dark';

export interface ThemeState {
  theme: ThemeTokens;
  mode: ThemeMode;
  /** What is shown. */
  resolved: Scheme;
  setMode: (mode: ThemeMode) => void;
}

const modeChoice = {
  key: 'theme.mode',
  tag: 'theme',
  initial: 'system' as ThemeMode,
  // Stored text can be anything, so each mode is compared by name; a new mode must be added here
  // too.
  isValid: (value: unknown): value is ThemeMode =>
    value === 'system' || value === 'light' || value === 'dark',
};

const ThemeContext = createContext<ThemeState | null>(null);

const noProvider: Omit<ThemeState, 'theme'> = {
  mode: 'system',
  resolved: 'light',
  setMode() {},
};

/**
 * Anything but `dark`, including null when the phone has no preference, counts as light.
 */
const toScheme = (answer: unknown): Scheme => (answer === 'dark' ? 'dark' : 'light');

function usePhoneScheme() {
  // The function form asks the phone only on the first render.
  const [scheme, setScheme] = useState(() => toScheme(Appearance.getColorScheme()));
  useEffect(() => {
    const change = Appearance.addChangeListener(({ colorScheme }) =>
      setScheme(toScheme(colorScheme)),
    );
    // A change made while the app was in the background may not be announced.
    const resume = AppState.addEventListener('change', (state) => {
      if (state === 'active') setScheme(toScheme(Appearance.getColorScheme()));
    });
    return () => {
      change.remove();
      resume.remove();
    };
  }, []);
  return scheme;
}

export function ThemeProvider({ children }: { children: ReactNode }) {
  const phoneScheme = usePhoneScheme();
  const [mode, setMode] = useStoredChoice(modeChoice);
  // In `system` mode the phone decides: a dark phone gives `dark`, while a chosen `light` stays
  // light on it.
  const resolved = mode === 'light' || mode === 'dark' ? mode : phoneScheme;

  // A new state object redraws all readers of the context, so it is made only when the mode, the
  // scheme or the setter changes.
  const state = useMemo<ThemeState>(
    () => ({ theme: resolved === 'dark' ? darkTheme : theme, mode, resolved, setMode }),
    [mode, resolved, setMode],
  );
  return <ThemeContext value={state}>{children}</ThemeContext>;
}

export const useTheme = (): ThemeTokens => useContext(ThemeContext)?.theme ?? theme;

/** Without a provider there is no `theme` in the answer: take it from `useTheme`. */
export const useThemeMode = (): Omit<ThemeState, 'theme'> & Partial<Pick<ThemeState, 'theme'>> =>
  useContext(ThemeContext) ?? noProvider;

type StyleFactory<Styles> = (theme: ThemeTokens) => Styles;

/**
 * Keyed weakly by factory, so the styles of a factory that is no longer referenced can be
 * collected. A factory made inside a component is new on each render and would never find its
 * earlier styles.
 */
const sheets = new WeakMap<StyleFactory<unknown>, Map<ThemeTokens, unknown>>();

/** The factory's style sheet for the current theme. Define the factory beside the view, not in it. */
export function useThemedStyles<Styles>(factory: StyleFactory<Styles>): Styles {
  const theme = useTheme();
  let byTheme = sheets.get(factory);
  if (!byTheme) sheets.set(factory, (byTheme = new Map()));
  // The theme object itself is the key, so switching to dark and back runs the factory once for
  // each theme.
  if (!byTheme.has(theme)) byTheme.set(theme, factory(theme));
  return byTheme.get(theme) as Styles;
}
