import type { ThemeColorName } from '@/ui/theme';

/** What is written in a bubble. */
interface Ink {
  text: ThemeColorName;
  muted: ThemeColorName;
  accent: ThemeColorName;
  link: ThemeColorName;
}

const OWN: Ink = {
  text: 'onBubbleMine',
  muted: 'onBubbleMineMuted',
  accent: 'bubbleMineAccent',
  link: 'bubbleMineAccent',
};
// "senderName" is the accent, lightened where the ground is dark.
const OTHERS: Ink = { text: 'ink', muted: 'textMuted', accent: 'senderName', link: 'link' };

export const inkOf = (mine: boolean) => (mine ? OWN : OTHERS);
