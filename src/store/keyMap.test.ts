/*
 * Checks the immutable map against a built-in `Map`, then its collisions, its sharing between
 * versions and its comparison of two versions.
 */
import { keyMap, type KeyMap } from './keyMap';

const SIZE = 20_000;

const filled = () => {
  let map: KeyMap<number, number> = keyMap();
  // Keys run from -20000 in steps of 7, each with its index as value: -20000 holds 0, -19993 holds
  // 1.
  for (let i = 0; i < SIZE; i++) map = map.set(i * 7 - SIZE, i);
  return map;
};

test('holds, replaces and removes as a mutable map does', () => {
  const twin = new Map<string | number, number>();
  let map: KeyMap<string | number, number> = keyMap();
  let seed = 1;
  // A fixed seed gives the same sequence on every run, so a failure can be repeated; the product
  // stays below 2 ** 53 and is exact.
  const random = (below: number) => (seed = (seed * 48271) % 2147483647) % below;
  for (let step = 0; step < 50_000; step++) {
    const id = random(3000) - 500;
    // Ids from -500 to 2499 recur often in 50,000 steps, so replacing and removing are exercised
    // too.
    const key = random(2) ? id : `user:${id}`;
    if (random(3)) {
      twin.set(key, step);
      map = map.set(key, step);
    } else {
      twin.delete(key);
      map = map.delete(key);
    }
  }
  expect(map.size).toBe(twin.size);
  expect(new Map(map.entries())).toEqual(twin);
  for (const [key, value] of twin) expect(map.get(key)).toBe(value);
});

test('keys with equal hashes live side by side', () => {
  // Numbers that differ by 2 to the power of 32 have the same hash.
  const keys = Array.from({ length: 40 }, (_, i) => 5 + i * 2 ** 32);
  // Forty pairs exceed a leaf's usual 12; splitting can't part them, so they end up in one
  // oversized leaf at the greatest depth.
  const map = keyMap(keys.map((key) => [key, `${key}`]));
  expect(map.size).toBe(40);
  for (const key of keys) expect(map.get(key)).toBe(`${key}`);
  expect(map.delete(keys[7]).size).toBe(39);
});

test('an older map stays as it was, and a change that changes nothing gives the same map', () => {
  const before = filled();
  const after = before.set(-SIZE, -1).delete(7 - SIZE);
  expect(before.get(-SIZE)).toBe(0);
  expect(before.get(7 - SIZE)).toBe(1);
  expect(after.size).toBe(SIZE - 1);
  expect(before.set(-SIZE, 0)).toBe(before);
  expect(before.delete(3.5)).toBe(before);
});

test('tells which values another version has changed or lost', () => {
  const before = filled();
  const other = before
    .set(7 - SIZE, -1)
    .delete(14 - SIZE)
    .set(999_999, 1);
  // Sorted on both sides because the map's order is arbitrary; 999999 is missing since only the
  // other map has it.
  expect(before.keysChangedIn(other).sort()).toEqual([14 - SIZE, 7 - SIZE].sort());
  expect(before.keysChangedIn(before)).toEqual([]);
  expect(keyMap([['a', 1]]).keysChangedIn(keyMap())).toEqual(['a']);
  expect(keyMap<string, number>().keysChangedIn(keyMap([['a', 1]]))).toEqual([]);
});
