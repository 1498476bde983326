/*
 * Checks the search rules on small fixed lists, without a store or server: merging known people
 * with server hits, filtering and sorting contacts, and dropping hits that are contacts already.
 */
import type { User, UserSearchHit } from '../types';
import { dedupeGlobal, filterContacts, mergeKnownFirst, sortContacts } from './rules';

const hit = (id: number, name: string, more: Partial<UserSearchHit> = {}): UserSearchHit => ({
  id,
  display_name: name,
  first_name: '',
  last_name: '',
  photo_small: '',
  handle: null,
  ...more,
});

/**
 * "мар" stands at the start of one name and inside another; the capital in "Petr" shows that
 * handles match in any case.
 */
const KNOWN = [hit(1, 'Марина'), hit(2, 'Пётр', { handle: 'Petr' }), hit(3, 'Тамара')];

// A row holds the query, the server's hits and the expected ids. For "мар", 1 and 3 match by name,
// the server's own 3 is merged into the known one, and 4 follows.
test.each([
  // Whoever is known comes first, once, in the order of the chats.
  ['мар', [hit(4, 'Марк'), hit(3, 'Тамара И.')], [1, 3, 4]],
  [' МАР ', [], [1, 3]],
  // What the server sends twice shows once.
  ['ли', [hit(5, 'Лия'), hit(5, 'Лия')], [5]],
  ['@pe', [hit(6, 'Пеле', { handle: 'pele' })], [2, 6]],
  ['@@pe', [], [2]],
  ['@', [], []],
  ['', [], []],
])('"%s" finds people', (query, found, ids) => {
  expect(mergeKnownFirst(KNOWN, query, found).map(({ id }) => id)).toEqual(ids);
});

test('a known person keeps name and photo, and learns the handle and the year', () => {
  const found = hit(1, 'Marina', { photo_small: 'm.jpg', handle: 'marina', joined_date: 5 });
  expect(mergeKnownFirst(KNOWN, 'мари', [found])).toEqual([
    hit(1, 'Марина', { handle: 'marina', joined_date: 5 }),
  ]);
  // A handle that is already known stays; the server's fills in only for null or undefined.
  expect(mergeKnownFirst(KNOWN, '@petr', [hit(2, 'Пётр', { handle: 'other' })])).toEqual([
    hit(2, 'Пётр', { handle: 'Petr' }),
  ]);
});

const contacts: User[] = [
  { id: 1, name: 'Яна', handle: 'yana' },
  { id: 2, name: null },
  { id: 3, name: 'Ёлка', handle: '' },
  { id: 4, name: 'Жанна', handle: 'Zhanna' },
];

test('contacts are filtered and sorted as Russians expect', () => {
  const filtered = (query: string) => filterContacts(contacts, query).map(({ id }) => id);
  // A blank query hands back the very same array, hence toBe.
  expect(filterContacts(contacts, ' ')).toBe(contacts);
  expect([filtered('@'), filtered('@ZH'), filtered('НА')]).toEqual([[1, 4], [4], [1, 4]]);
  // Ё sorts next to Е and so before Ж and Я; the contact without a name goes last.
  expect(sortContacts(contacts).map(({ id }) => id)).toEqual([3, 4, 1, 2]);
  expect(dedupeGlobal([hit(9, 'Ия'), hit(1, 'Яна')], contacts)).toEqual([hit(9, 'Ия')]);
});
