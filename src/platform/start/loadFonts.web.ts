import '@/platform/phoneFont';

import { Asset } from 'expo-asset';

import type { Fonts } from './loadFonts';

const EVERY_LETTER = 'U+0-10FFFF';

const face = ([name, file]: [string, number]) =>
  `@font-face { font-family: ${name}; font-display: block; src: url(${Asset.fromModule(file).uri}); }`;

/**
 * The package's own way waits for timers; this one is done before the first screen is drawn. They are rules of a
 * style sheet, since that is where a picture of a view looks for its fonts.
 */
export const loadFonts = async (fonts: Fonts) => {
  const style = document.createElement('style');
  style.textContent = Object.entries(fonts).map(face).join('\n');
  document.head.append(style);
  // The compiler's list of what browsers can do lacks it.
  const known = document.fonts as unknown as Set<FontFace>;
  // Those of texts, too: until they come, a browser looks for others and lays every text out in vain.
  // Emoji have their fonts on the device, which takes a while to open them.
  const ofLetters = [...known].filter(({ unicodeRange }) => unicodeRange === EVERY_LETTER);
  await Promise.all(ofLetters.map((one) => one.load()));
};
