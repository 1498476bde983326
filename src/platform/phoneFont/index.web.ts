/**
 * Gives the browser the font of Android phones, so that texts take the same room in both. The files
 * hold its Latin and Cyrillic letters.
 */
import { Asset } from 'expo-asset';

import bold from './bold.ttf';
import medium from './medium.ttf';
import regular from './regular.ttf';
import semibold from './semibold.ttf';

const face = (weight: number, file: number) => `@font-face {
  font-family: Roboto;
  font-weight: ${weight};
  font-display: block;
  src: url(${Asset.fromModule(file).uri});
}`;

const style = document.createElement('style');
style.textContent = [
  face(400, regular),
  face(500, medium),
  face(600, semibold),
  face(700, bold),
].join('\n');
document.head.append(style);
