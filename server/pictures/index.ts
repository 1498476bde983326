/** The pictures of the local world, drawn by our own code: the same call always gives the same bytes. */
import { Canvas } from './drawing/canvas';
import { randomFrom } from './drawing/random';
import { drawEmblem } from './portraits/emblems';
import { drawFace } from './portraits/faces';
import { scenes } from './scenes';

export const photoNames = Object.keys(scenes);

/** `seed` is "person:", "group:", "channel:" or "bot:" with the id; any other text gives some face. */
export function drawPortrait(seed: string, size: number): Buffer {
  const canvas = new Canvas(size, size);
  const isEmblem = /^(group|channel|bot):/.test(seed);
  canvas.at(0, 0, size / 100, () => {
    if (isEmblem) drawEmblem(canvas, seed);
    else drawFace(canvas, seed.replace(/^person:/, ''));
  });
  return canvas.toPng();
}

/** One of `photoNames`; what follows a ":" varies the scene. An unknown name gives some scene. */
export function drawPhoto(name: string, width: number, height: number): Buffer {
  const random = randomFrom(name);
  const anyName = photoNames[Math.floor(random() * photoNames.length)];
  const scene = scenes[name.split(':')[0]] ?? scenes[anyName];
  const canvas = new Canvas(width, height);
  scene({ canvas, width, height, unit: Math.min(width, height) / 100, random });
  return canvas.toPng(3);
}
