/*
 * Reads the sources under `modules` and `src` as plain text and picks names out by pattern. What
 * Kotlin declares with `Name("…")` is the measure. The TypeScript side must ask for just these,
 * and classes and configs carry them with `Module` added.
 */
import { readdirSync, readFileSync } from 'node:fs';

const readAll = (folder: string, ending: RegExp) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((path) => ending.test(path))
    .map((path) => readFileSync(`${folder}/${path}`, 'utf8'))
    .join('\n');

/**
 * Sorts but keeps duplicates, so the same name found twice on one side fails too.
 */
const matches = (text: string, pattern: RegExp) =>
  Array.from(text.matchAll(pattern), ([, match]) => match).sort();

// Nothing else would tell before a phone misses one.
test('the names of the Android modules are the same in all their places', () => {
  const written = readAll('modules', /\.kt$/);
  const named = matches(written, /\bName\("(\w+)"\)/g);
  expect(matches(readAll('src', /\.tsx?$/), /\brequireNative.+\('(\w+)'\)/g)).toEqual(named);
  const classes = matches(written, /^class (\w+) : Module\(\)/gm);
  const linked = matches(readAll('modules', /expo-module\.config\.json$/), /\.(\w+Module)"/g);
  expect(linked).toEqual(classes);
  expect(classes).toEqual(named.map((name) => `${name}Module`));
});
