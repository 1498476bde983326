/*
 * Checks who is suggested for a query, in which order and how many, with entries reduced to ids.
 */
import type { HandleHit } from '@/people/handles/requests';

import { buildMentionSuggestions } from './suggestions';

const members = [
  { id: 1, name: 'Я сам' },
  { id: 2, name: 'Анна Белова', handle: 'belka' },
  { id: 3, name: 'Роман Абелев' },
  { id: 4, name: 'Белла' },
  { id: 5 },
];

const suggest = (query: string, hits: HandleHit[] = [], among = members) =>
  buildMentionSuggestions({
    query,
    members: among,
    selfId: 1,
    globalHits: hits.map((hit) => ({ hit, name: null, avatar: null })),
  }).map((entry) => (entry.type === 'member' ? entry.userId : `${entry.hit.kind} ${entry.hit.id}`));

// For "Бел", 2 and 4 have a word that begins with it, while 3 only contains it and comes last.
// Entry 1 is the user, so "сам" finds nobody.
test.each([
  ['', [2, 3, 4, 5]],
  ['Бел', [2, 4, 3]],
  ['bel', [2]],
  ['сам', []],
])('members for "%s"', (query, expected) => expect(suggest(query)).toEqual(expected));

test('nobody is listed twice, and twenty are enough', () => {
  const hit = (kind: HandleHit['kind'], id: number) => ({ kind, id, handle: 'belka' });
  // User 2 is already there as a member and the second 9 repeats the first; channel 2 stays, since
  // its number is not a user's.
  const hits = [hit('user', 2), hit('user', 9), hit('user', 9), hit('channel', 2)];
  expect(suggest('bel', hits)).toEqual([2, 'user 9', 'channel 2']);

  const crowd = Array.from({ length: 25 }, (_, i) => ({ id: i + 10, name: 'Кто-то' }));
  expect(suggest('', hits, crowd)).toEqual(crowd.slice(0, 20).map(({ id }) => id));
});
