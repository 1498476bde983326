import { usersActions, usersReducer } from './slice';

const { upsertMany, upsertOne } = usersActions;

const anna = { id: 7, name: 'Анна', avatar: 'anna.jpg' };
const known = usersReducer(undefined, upsertOne(anna));
const usersAfter = (payload: unknown) =>
  usersReducer(known, upsertMany(payload))
    .entities.values()
    .sort((a, b) => a.id - b.id);

test.each<[string, unknown, unknown[]]>([
  ['a missing field stays', [{ id: 7, name: 'Аня' }], [{ ...anna, name: 'Аня' }]],
  ['an empty one replaces', [{ id: 7, avatar: '' }], [{ ...anna, avatar: '' }]],
  [
    'a null clears any of them',
    [{ id: 7, name: null, avatar: null, phone: null }],
    [{ id: 7, name: null, avatar: null, phone: null }],
  ],
  ['one of another type is no news', [{ id: 7, name: 5, avatar: {} }], [anna]],
  ['a list needs numeric ids', [{ id: '8' }, { name: 'Без номера' }, null, 'x'], [anna]],
  ['a key stands in for a missing id', { 8: { name: 'Олег' } }, [anna, { id: 8, name: 'Олег' }]],
  ['an id holds over its key', { 8: { id: 9 } }, [anna, { id: 9 }]],
  ['entries of a map without either are skipped', { a: { name: 'x' }, 8: null }, [anna]],
  ['a refusal holds nobody', { status: false, errors: ['UNAUTHORIZED'] }, [anna]],
  ['no answer changes nothing', undefined, [anna]],
])('%s', (_, payload, expected) => {
  expect(usersAfter(payload)).toEqual(expected);
});

test('what brings nothing new leaves the state as it is', () => {
  expect(usersReducer(known, upsertMany([{ ...anna }, { id: 7, name: 'Анна' }]))).toBe(known);
});

test.each([
  ['without a photo', { avatar: null }, undefined],
  ['of another photo', { avatar: 'new.jpg' }, undefined],
  ['of the same photo', { avatar: 'anna.jpg' }, 'large.jpg'],
  ['that says nothing of photos', { name: 'Аня' }, 'large.jpg'],
])('a record %s, and the large photo that was known', (_, news, large) => {
  const before = usersReducer(known, upsertOne({ id: 7, avatarLarge: 'large.jpg' }));
  const after = usersReducer(before, upsertMany([{ id: 7, ...news }]));
  expect(after.entities.get(7)?.avatarLarge).toBe(large);
});
