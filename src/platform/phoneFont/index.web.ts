/**
 * Gives the browser the font of Android phones, so that texts take the same room in both. The files
 * hold its Latin and Cyrillic letters.
 */
import { Asset } from 'expo-asset';

import bold from './bold.ttf';
import medium from './medium.ttf';
import regular from './regular.ttf';
import semibold from './semibold.ttf';

const EMOJI_FONTS = ['Noto Color Emoji', 'Apple Color Emoji', 'Segoe UI Emoji'];
/** With what joins several into one. */
const EMOJI = 'U+1F000-1FAFF, U+2600-27BF, U+2B50, U+2B55, U+200D, U+20E3, U+FE0F, U+E0020-E007F';

const face = (weight: number, source: string, letters = '') => `@font-face {
  font-family: Roboto;
  font-weight: ${weight};
  font-display: block;
  src: ${source};
  ${letters}
}`;

const faces = ([weight, file]: [number, number]) => [
  face(weight, `url(${Asset.fromModule(file).uri})`),
  // Else a plain font that has some of its own draws those in black and white.
  face(weight, EMOJI_FONTS.map((name) => `local("${name}")`).join(), `unicode-range: ${EMOJI};`),
];

const FILES: [number, number][] = [
  [400, regular],
  [500, medium],
  [600, semibold],
  [700, bold],
];

const style = document.createElement('style');
style.textContent = FILES.flatMap(faces).join('\n');
document.head.append(style);
