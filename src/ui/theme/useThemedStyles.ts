import { useTheme } from './ThemeProvider';
import type { ThemeTokens } from './tokens';

type StyleFactory<Styles> = (theme: ThemeTokens) => Styles;

const sheets = new WeakMap<StyleFactory<unknown>, Map<ThemeTokens, unknown>>();

/** The factory's style sheet for the current theme. Define the factory beside the view, not in it. */
export function useThemedStyles<Styles>(factory: StyleFactory<Styles>): Styles {
  const theme = useTheme();
  let byTheme = sheets.get(factory);
  if (!byTheme) sheets.set(factory, (byTheme = new Map()));
  if (!byTheme.has(theme)) byTheme.set(theme, factory(theme));
  return byTheme.get(theme) as Styles;
}
