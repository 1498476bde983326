/*
 * Checks that known entities are decoded exactly once, while unknown names and codes that are no
 * character stay as written.
 */
import { decodeEntities } from './decodeEntities';

test.each([
  ['Tom &amp; Jerry', 'Tom & Jerry'],
  ['&lt;b&gt;&quot;&apos;&nbsp;', '<b>"\' '],
  ['&amp;lt;', '&lt;'],
  ['&AMP; &copy; & &;', '&AMP; &copy; & &;'],
  ['&#1055;&#x43F;&#x1F600;&#128512;', 'Пп😀😀'],
  ['&#0; &#xD800; &#1114112; &#X41;', '&#0; &#xD800; &#1114112; &#X41;'],
  [undefined, ''],
  [5 as never, ''],
])('%s', (text, expected) => {
  expect(decodeEntities(text)).toBe(expected);
});
