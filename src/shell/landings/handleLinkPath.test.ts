/*
 * Checks that absent parts leave no query behind and that reserved characters are escaped in the
 * name and the values.
 */
import { handleLinkPath } from './handleLinkPath';

test.each([
  [{ handle: 'anna' }, '/u/anna'],
  [{ handle: 'news', post: '7' }, '/u/news?post=7'],
  [{ handle: 'a/../b?c', start: 'x&y=1', post: '7' }, '/u/a%2F..%2Fb%3Fc?start=x%26y%3D1&post=7'],
])('%j', (link, path) => expect(handleLinkPath(link)).toBe(path));
