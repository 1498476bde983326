import { readdirSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';

/** It comes with Expo, without types. */
const babel: { transformFileSync(path: string, options: object): { code: string } } = createRequire(
  import.meta.url,
)('@babel/core');

/** As Metro does it for the phone. */
const compile = (path: string) =>
  babel.transformFileSync(path, {
    caller: { name: 'metro', platform: 'android', engine: 'hermes', supportsReactCompiler: true },
  }).code;

/** React's compiler moves functions that need nothing from around them out of the one that they stand in. */
const strayFunctions = (code: string) => {
  const taken = Array.from(code.matchAll(/__closure\s*=\s*\{([^}]*)\}/g), ([, names]) => names);
  const moved = new Set(taken.join().match(/\b_temp\d*\b/g));
  return [...moved].filter((name) => !new RegExp(`${name}\\.__workletHash`).test(code));
};

test('what runs on the animation thread calls only functions that are made for it', () => {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .map((path) => `src/${path}`)
    .filter((path) => /\.tsx?$/.test(path) && !/\.(test|web)\./.test(path))
    .filter((path) => /reanimated|gesture-handler|'worklet'/.test(readFileSync(path, 'utf8')));
  const found = files.map((path) => [path, strayFunctions(compile(path))]);
  // The phone would close the app at the first call.
  expect(found.filter(([, names]) => names.length)).toEqual([]);
  expect(files.length).toBeGreaterThan(50);
});
