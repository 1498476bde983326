export { darkTheme, theme } from './tokens';
export type { FontWeightName, Scheme, ThemeColorName, ThemeTokens, TypeScale } from './tokens';
export { ThemeProvider, useTheme, useThemeMode } from './ThemeProvider';
export type { ThemeMode, ThemeState } from './ThemeProvider';
export { useThemedStyles } from './ThemeProvider';
