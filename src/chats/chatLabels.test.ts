/*
 * Checks the labels of chats and the search for the saved chat as plain function calls, without a
 * store or rendering. The cases dwell on the edges: blank names, unknown users, missing ids and
 * empty queries.
 */
import { keyMap } from '@/store/keyMap';

import {
  firstName,
  groupPreviewAuthor,
  groupTypingLabel,
  isSavedChat,
  savedChatMatchesQuery,
  selfInPeopleResults,
  shouldSurfaceSavedInSearch,
} from './chatLabels';

// Any whitespace separates names, a line break too, and a blank name falls back just as a missing
// one does.
test('people go by their first name', () => {
  expect(['  Анна  Соколова', 'Илья\nГромов', '   ', null].map(firstName)).toEqual([
    'Анна',
    'Илья',
    'Пользователь',
    'Пользователь',
  ]);
});

test('a group names the author of its last message', () => {
  const users = keyMap([
    [1, { id: 1, name: 'Анна Соколова', avatar: 'anna.jpg' }],
    [2, { id: 2, name: 'Илья Громов' }],
  ]);
  // The own id is 1, so that author reads as «Вы» but keeps the picture. User 3 isn't in the map
  // and gets the fallback name; 0, -1 and undefined mean that there is no author.
  const authorOf = (id: number | undefined) => groupPreviewAuthor(id, 1, users);
  expect(authorOf(1)).toEqual({ name: 'Вы', avatar: 'anna.jpg' });
  expect(authorOf(2)).toEqual({ name: 'Илья', avatar: null });
  expect(authorOf(3)).toEqual({ name: 'Пользователь', avatar: null });
  expect([0, -1, undefined].map(authorOf)).toEqual([null, null, null]);
});

test('a group tells who types', () => {
  const label = (names: string) => groupTypingLabel(names.split(' ').filter(Boolean));
  expect(label('')).toBeNull();
  expect(label('Анна')).toBe('Анна печатает…');
  expect(label('Анна Илья')).toBe('Анна и Илья печатают…');
  // Five people type: the first is named and the other four are counted.
  expect(label('Анна Илья Вера Глеб Даша')).toBe('Анна и ещё 4 печатают…');
});

test('the saved chat is the one with oneself', () => {
  // The same number under another type is another chat, and an unknown own id matches nothing.
  expect(isSavedChat('user', 5, 5)).toBe(true);
  expect(isSavedChat('bot', 5, 5)).toBe(false);
  expect(isSavedChat('user', 5, null)).toBe(false);
});

test('the search finds the saved chat by its title and by the user', () => {
  expect(['изб', ' ИЗБРАННОЕ '].map(savedChatMatchesQuery)).toEqual([true, true]);
  // Matching goes by prefix after trimming, so a piece from the middle or a blank finds nothing.
  expect(['избранное!', 'ранное', ' '].map(savedChatMatchesQuery)).toEqual([false, false, false]);

  const answered = (query: string, answeredQuery: string, selfInAnswer = true) =>
    selfInPeopleResults({ query, answeredQuery, selfInAnswer });
  expect([answered('аня', 'ан'), answered('а', 'ан'), answered('', '')]).toEqual([
    true,
    true,
    true,
  ]);
  // An empty answered query is refused on its own, since every query starts with an empty string.
  expect([answered('илья', 'ан'), answered('а', ''), answered('а', 'а', false)]).toEqual([
    false,
    false,
    false,
  ]);

  expect(shouldSurfaceSavedInSearch('аня', false, true)).toBe(true);
  expect(shouldSurfaceSavedInSearch('изб', false, false)).toBe(true);
  // A chat that is already listed isn't surfaced twice, even when both other conditions hold.
  expect(shouldSurfaceSavedInSearch('изб', true, true)).toBe(false);
});
