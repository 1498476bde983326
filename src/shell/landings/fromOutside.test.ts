/*
 * Feeds addresses in the app's own scheme and on the short link host through one table, and
 * expects either a path inside the app or a refusal. Parameters that the path doesn't need, such
 * as media, are dropped.
 */
import { config } from '@/lib/config';

import { pathFromOutside } from './fromOutside';

const host = config.shortLinkBaseUrl;

test.each([
  ['zelori://s/abc', '/s/abc'],
  ['zelori:///s/a%2Fb', '/s/a%2Fb'],
  [`${host}/s/abc?new-story=1#x`, '/s/abc'],
  ['zelori://u/anna?post=7&start=a&media=x', '/u/anna?start=a&post=7'],
  [`${host}/chat/u/@anna?start=a%20b`, '/u/anna'],
  ['zelori:///', null],
  ['zelori://new-story?media=%7B%7D', null],
  ['zelori://forward?postId=7', null],
  ['zelori://chat/user/3', null],
  ['zelori://chat/__proto__/3', null],
  ['zelori://s/../new-story', null],
  ['zelori://u/%E0%A4%A', null],
  ['https://example.org/s/abc', null],
  ['/forward?postId=7', null],
])('%s opens %s', (address, path) => {
  expect(pathFromOutside(address, false)).toBe(path);
  // A refused address gives null while the app runs, but '/' when it started the app, since there
  // is no screen to stay on.
  expect(pathFromOutside(address, true)).toBe(path ?? '/');
});
