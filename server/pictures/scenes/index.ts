import { cake } from './cake';
import { catOnSill } from './catOnSill';
import { deskCup } from './deskCup';
import { fireworks } from './fireworks';
import { forestRoad } from './forestRoad';
import { lakeSunset } from './lakeSunset';
import { mistyMountains } from './mistyMountains';
import { nightCity } from './nightCity';
import { plants } from './plants';
import type { Scene } from './scenery';
import { seaSail } from './seaSail';
import { snow } from './snow';
import { sunflowers } from './sunflowers';
import { tent } from './tent';
import { tomatoes } from './tomatoes';
import { whiteboard } from './whiteboard';

/** By the names that photos have in the content. */
export const scenes: Record<string, Scene> = {
  'lake-sunset': lakeSunset,
  'misty-mountains': mistyMountains,
  'forest-road': forestRoad,
  'sea-sail': seaSail,
  snow,
  sunflowers,
  tent,
  'night-city': nightCity,
  fireworks,
  cake,
  'cat-on-sill': catOnSill,
  plants,
  'desk-cup': deskCup,
  whiteboard,
  tomatoes,
};
