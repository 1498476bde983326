/**
 * Holds the design values of the app: two colour tables, and the spacing, radii, widths and fonts
 * that both themes share. The light table defines which colour names exist, and the dark one
 * starts as its copy and replaces what must differ. Both are joined with the shared part into
 * `theme` and `darkTheme`, each created once, so other code can use the objects themselves as
 * cache keys. Font sizes come in two scales, one of them for the expanded layout.
 */
export interface TypeScale {
  caption: number;
  preview: number;
  body: number;
  title: number;
  h: number;
  message: number;
}

/**
 * The keys here become `ThemeColorName`, so a colour must be added here before a view can name it.
 */
const lightColors = {
  accent: '#7947FF',
  accentBlue: '#1879FF',
  accentBlueFill: '#1879FF',
  link: '#1879FF',
  ink: '#1D1E21',
  textMuted: '#8F98A6',
  bg: '#F9FAFB',
  chatBg: '#ECEEF2',
  surface: '#FFFFFF',
  chip: 'rgba(0,0,0,0.03)',
  border: '#E9EAED',
  onAccent: '#FFFFFF',
  onAccentMuted: 'rgba(255,255,255,0.75)',
  onAccentSoft: 'rgba(255,255,255,0.16)',
  accentSoft: 'rgba(121,71,255,0.12)',
  accentTrack: 'rgba(121,71,255,0.20)',
  bubbleMine: '#ECE7FC',
  bubbleMineBorder: 'rgba(95,72,210,0.10)',
  onBubbleMine: '#2A2440',
  onBubbleMineMuted: '#8578B8',
  bubbleMineAccent: '#7A5CF0',
  danger: '#E5484D',
  callAccept: '#2FBF4E',
  online: '#2FBF71',
  senderName: '#7947FF',
  overlay: 'rgba(0,0,0,0.04)',
  callStage: '#0B0D10',
  callTile: '#1B1E23',
  callSpeaking: '#9E7BFF',
  scrim: '#000000',
  scrimControl: 'rgba(0,0,0,0.5)',
  onMedia: '#FFFFFF',
  onMediaMuted: 'rgba(255,255,255,0.7)',
  onMediaTrack: 'rgba(255,255,255,0.25)',
  onMediaBorder: 'rgba(255,255,255,0.85)',
  mediaRingBg: 'rgba(0,0,0,0.28)',
  gold: '#FFCB45',
};

export type ThemeColorName = keyof typeof lightColors;

/**
 * The spread comes first so that the lines after it win. A colour that isn't repeated, such as
 * `accent` or `scrim`, is the same in both themes; forgetting a dark value therefore compiles and
 * shows the light one.
 */
const darkColors: Record<ThemeColorName, string> = {
  ...lightColors,
  accentBlue: '#5B9DFF',
  accentBlueFill: '#2E6FCC',
  link: '#5B9DFF',
  ink: '#E7E9EC',
  textMuted: '#8B94A3',
  bg: '#0F1114',
  chatBg: '#0B0D10',
  surface: '#1B1E23',
  chip: 'rgba(255,255,255,0.06)',
  border: '#2A2E35',
  accentSoft: 'rgba(138,99,255,0.20)',
  accentTrack: 'rgba(138,99,255,0.28)',
  bubbleMine: '#322E48',
  bubbleMineBorder: 'rgba(178,158,255,0.10)',
  onBubbleMine: '#E9E6F6',
  onBubbleMineMuted: '#9C94C4',
  bubbleMineAccent: '#A78FFF',
  danger: '#FF6169',
  callAccept: '#3ECF7F',
  online: '#3ECF7F',
  senderName: '#9E7BFF',
  overlay: 'rgba(255,255,255,0.06)',
};

/**
 * Both themes refer to these same nested objects, so a change to one at run time would show in
 * both. Sizes are unscaled here; the user's text size is applied later.
 */
const shared = {
  space: { xs: 4, sm: 8, md: 12, lg: 16, xl: 24 },
  /** `full` makes any box a circle or a capsule. */
  radius: { sm: 8, md: 12, pill: 20, full: 9999 },
  /** The least window width of the two-pane layout. */
  breakpoint: { expanded: 900 },
  /** Widths: the chat-list pane, and the greatest ones of a content column and of a sign-in form. */
  layout: { sidebar: 340, content: 720, form: 420 },
  font: {
    size: { caption: 13, preview: 16, body: 17, title: 17, h: 20, message: 17 } as TypeScale,
    sizeExpanded: {
      caption: 11,
      preview: 13,
      body: 14,
      title: 15,
      h: 18,
      message: 13,
    } as TypeScale,
    weight: { regular: '400', medium: '500', semibold: '600', bold: '700' } as const,
  },
};

export type Scheme = 'light' | 'dark';
export type FontWeightName = keyof typeof shared.font.weight;

/**
 * The shared part is typed from its value, so a new token there needs no second declaration.
 */
export type ThemeTokens = typeof shared & {
  color: Record<ThemeColorName, string>;
  scheme: Scheme;
};

/**
 * Also what `useTheme` answers when there is no provider.
 */
export const theme: ThemeTokens = { ...shared, color: lightColors, scheme: 'light' };
export const darkTheme: ThemeTokens = { ...shared, color: darkColors, scheme: 'dark' };
