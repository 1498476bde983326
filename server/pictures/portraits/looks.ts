/*
 * Decides what the person in a portrait looks like. A seed that equals a known id gets its
 * handmade look from a table; other seeds get one put together from short lists of matching
 * colours and parts, by numbers drawn from a generator that starts from the seed. Those draws
 * share one sequence, so their order is part of the result. Nothing is drawn here: the hair is
 * only named, and the import of its type adds no dependency at run time.
 */
import type { HairName } from './hair';
import type { Color } from '../drawing/colors';
import { randomFrom } from '../drawing/random';

/**
 * Optional parts that are undefined are absent. An invented look may hold the key with the value
 * undefined, so test the value and not whether the key exists.
 */
export interface Look {
  background: Color;
  skin: Color;
  hair: HairName;
  hairColor: Color;
  clothes: 'tee' | 'shirt' | 'hoodie' | 'turtleneck' | 'jacket' | 'scrubs' | 'shawl';
  clothesColor: Color;
  smile?: 'closed' | 'open' | 'half';
  beard?: 'stubble' | 'full' | 'moustache';
  glasses?: 'round' | 'square';
  lashes?: boolean;
  /**
   * The colour doubles as the switch: without one there are no earrings.
   */
  earrings?: Color;
  freckles?: boolean;
  /**
   * Separate from the hair colour: entry 3 sets it along with '#c98f4e', a colour that invented
   * looks use as well.
   */
  old?: boolean;
}

/** The people of the local world, by id. */
const knownLooks: Record<string, Look> = {
  1: {
    background: '#c9b8f5',
    skin: '#f6cfb4',
    hair: 'wavy',
    hairColor: '#8a4b2d',
    clothes: 'tee',
    clothesColor: '#f0b13c',
    smile: 'open',
    lashes: true,
    earrings: '#fff1c9',
  },
  2: {
    background: '#7cc4bd',
    skin: '#eebf9d',
    hair: 'short',
    hairColor: '#3a2a24',
    clothes: 'tee',
    clothesColor: '#33566b',
    beard: 'stubble',
    smile: 'half',
  },
  3: {
    background: '#f7b9a5',
    skin: '#f5cdb2',
    hair: 'bob',
    hairColor: '#c98f4e',
    clothes: 'jacket',
    clothesColor: '#9c2f4f',
    smile: 'closed',
    lashes: true,
    earrings: '#ffffff',
    old: true,
  },
  4: {
    background: '#a9c48c',
    skin: '#eab894',
    hair: 'receding',
    hairColor: '#a7a5a3',
    clothes: 'shirt',
    clothesColor: '#47684a',
    beard: 'moustache',
    smile: 'closed',
    old: true,
  },
  5: {
    background: '#ffd45e',
    skin: '#f8d3b9',
    hair: 'twoBuns',
    hairColor: '#e0607e',
    clothes: 'hoodie',
    clothesColor: '#7b62d9',
    smile: 'open',
    lashes: true,
    freckles: true,
  },
  6: {
    background: '#86b9ea',
    skin: '#f2c3a3',
    hair: 'beanie',
    hairColor: '#b4562a',
    clothes: 'hoodie',
    clothesColor: '#3f6f53',
    beard: 'full',
    smile: 'open',
  },
  7: {
    background: '#f58f7c',
    skin: '#f3c9ad',
    hair: 'long',
    hairColor: '#2e2430',
    clothes: 'scrubs',
    clothesColor: '#2fa3a0',
    smile: 'half',
    lashes: true,
  },
  8: {
    background: '#b9dfc6',
    skin: '#d99f75',
    hair: 'curly',
    hairColor: '#241d22',
    clothes: 'turtleneck',
    clothesColor: '#3b3f52',
    glasses: 'round',
    smile: 'closed',
  },
  9: {
    background: '#a8bdd6',
    skin: '#f7d2b8',
    hair: 'bun',
    hairColor: '#e0b667',
    clothes: 'jacket',
    clothesColor: '#2d3e63',
    glasses: 'square',
    smile: 'closed',
    lashes: true,
  },
  10: {
    background: '#4d5f8f',
    skin: '#e9b690',
    hair: 'bun',
    hairColor: '#5a3b28',
    clothes: 'tee',
    clothesColor: '#e9e3d6',
    beard: 'full',
    smile: 'half',
  },
  11: {
    background: '#f3d9a0',
    skin: '#f3cbb2',
    hair: 'grandma',
    hairColor: '#ece8e6',
    clothes: 'shawl',
    clothesColor: '#7d4b93',
    glasses: 'round',
    smile: 'closed',
    old: true,
  },
  12: {
    background: '#9bd8ee',
    skin: '#f9d6bd',
    hair: 'quiff',
    hairColor: '#d9a54d',
    clothes: 'hoodie',
    clothesColor: '#e5533d',
    smile: 'open',
  },
};

/**
 * Some values stay reserved for the known people: receding, grandma and beanie hair, scrubs,
 * shawl, moustache, earrings and old never come up here.
 */
function inventLook(seed: string): Look {
  const random = randomFrom(seed);
  // Relies on random() staying below 1, or the index would run past the end. With seven choices, a
  // draw of 0.5 gives index 3. A value listed twice is twice as likely: the two undefined among
  // four choices leave out glasses half of the time.
  const pick = <T>(choices: readonly T[]) => choices[Math.floor(random() * choices.length)];
  const feminine = random() < 0.5;
  // The properties are evaluated from top to bottom and each pick uses up one number. Adding,
  // removing or moving a pick changes everything after it for seeds already in use; a new one does
  // least harm at the end. A feminine look skips the draw for the beard, so its glasses use the
  // number that would have chosen one.
  return {
    background: pick(['#c9b8f5', '#7cc4bd', '#f7b9a5', '#ffd45e', '#86b9ea', '#b9dfc6', '#f4a3bd']),
    skin: pick(['#f8d6bd', '#f3c7a8', '#e2ad84', '#c98b62', '#8f5b3e']),
    hair: feminine
      ? pick(['wavy', 'long', 'bob', 'bun', 'twoBuns'])
      : pick(['short', 'quiff', 'crop', 'curly']),
    hairColor: pick(['#2a2226', '#4b3025', '#8a4b2d', '#c98f4e', '#e0b667', '#b4562a']),
    clothes: pick(['tee', 'shirt', 'hoodie', 'turtleneck', 'jacket']),
    clothesColor: pick([
      '#33566b',
      '#9c2f4f',
      '#f0b13c',
      '#7b62d9',
      '#3f6f53',
      '#e5533d',
      '#3b3f52',
    ]),
    smile: pick(['closed', 'open', 'half']),
    beard: feminine ? undefined : pick([undefined, undefined, 'stubble', 'full']),
    glasses: pick([undefined, undefined, 'round', 'square']),
    lashes: feminine,
    freckles: random() < 0.15,
  };
}

/**
 * The numeric keys of the table are strings at run time, so '1' finds its entry, while '13' and
 * '01' go on to inventLook. A known look is the shared object itself and must not be changed by
 * the caller; an invented one is new on each call.
 */
export const lookOf = (seed: string): Look => knownLooks[seed] ?? inventLook(seed);
