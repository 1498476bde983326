/*
 * Pins the emoji lists to their expected sizes and checks how recent emoji are added and how a
 * stored list is read back, damaged ones included.
 */
import { EMOJI_CATEGORIES } from './categories';
import { addRecentEmoji, parseRecentEmoji } from './useRecentEmoji';

test('every category is complete, without repeats or emoji that fall apart', () => {
  const counts = EMOJI_CATEGORIES.map(({ key, emojis }) => [key, new Set(emojis).size]);
  expect(counts).toEqual([
    ['smileys', 113],
    ['people', 100],
    ['gestures', 51],
    ['hearts', 24],
    ['animals', 106],
    ['nature', 75],
    ['food', 106],
    ['activities', 90],
    ['travel', 108],
    ['objects', 161],
    ['symbols', 131],
  ]);
  for (const { key, tab, emojis } of EMOJI_CATEGORIES) {
    expect(emojis.length).toBe(new Set(emojis).size);
    // A tab shows an emoji of its own category, except for the symbols, whose tab must not be
    // among them.
    expect(emojis.includes(tab)).toBe(key !== 'symbols');
    // The length counts UTF-16 units: a flag made of two regional indicators has 4 and passes, a
    // family of three joined people has 8 and fails.
    const isWhole = (emoji: string) => /^\p{RGI_Emoji}$/v.test(emoji) && emoji.length <= 6;
    expect(emojis.filter((emoji) => !isWhole(emoji))).toEqual([]);
  }
});

test('a picked emoji comes first, once, and the oldest goes', () => {
  const many = Array.from({ length: 24 }, (_, i) => String(i));
  expect(addRecentEmoji(['🙂', '👍', '🔥'], '🔥')).toEqual(['🔥', '🙂', '👍']);
  expect(addRecentEmoji(many, '🔥')).toEqual(['🔥', ...many.slice(0, 23)]);
});

test.each([
  [null, []],
  ['', []],
  ['["🙂"', []],
  ['7', []],
  ['{"0":"🙂"}', []],
  ['["🙂",1,null,"👍"]', ['🙂', '👍']],
  [JSON.stringify(Array.from({ length: 30 }, () => '🙂')), Array.from({ length: 24 }, () => '🙂')],
])('the stored list %j is read as %j', (stored, recents) => {
  expect(parseRecentEmoji(stored)).toEqual(recents);
});
