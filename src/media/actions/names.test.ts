/*
 * Checks the names under which downloads are cached and the types under which files are shared,
 * including addresses whose ending is missing, too long or holds other characters.
 */
import { cacheFileName, mimeTypeOf } from './names';

// For abc the hash runs 177604, 5860902, 193409669, which is 375fut in base 36. Without a dot the
// whole address counts as its ending, hence .abc.
test.each([
  ['image', 'abc', 'zl-375fut.abc'],
  ['image', 'https://media/Photo.JPG?size=2', /^zl-[0-9a-z]+\.jpg$/],
  ['image', 'https://media/photo', /\.jpg$/],
  ['video', 'https://media/video', /\.mp4$/],
  ['image', 'https://media/photo.jpeg', /\.jpeg$/],
  ['image', 'https://media/photo.small', /\.jpg$/],
  ['video', 'https://media/clip.m-v', /\.mp4$/],
] as const)('%s at %s is cached as %s', (type, address, name) => {
  expect(cacheFileName(type, address)).toMatch(name);
});

test('another query is another file', () => {
  const names = ['?a=1', '?a=2', ''].map((query) => cacheFileName('image', `/1.png${query}`));
  expect(new Set(names).size).toBe(3);
});

test.each([
  ['video', '/1.MOV?x=1.png', 'video/quicktime'],
  ['video', '/1.webm', 'video/mp4'],
  ['image', '/1.png', 'image/png'],
  ['image', '/1.webp?small', 'image/webp'],
  ['image', '/1.heic', 'image/jpeg'],
] as const)('%s at %s is shared as %s', (type, address, mimeType) => {
  expect(mimeTypeOf(type, address)).toBe(mimeType);
});
