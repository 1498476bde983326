/*
 * Checks that addresses differing only in scheme count as one photo, and that a shown address
 * leads back to the raw one.
 */
import { mergeProfilePhotoUris, rawProfilePhotoUrl } from './photoAddresses';

const listOf = (...addresses: string[]) => addresses.map((original) => ({ original }));

test('a photo that the history names twice shows once, and the server hears its own address of it', () => {
  // The blank entry normalises to null and drops out; of the two spellings of 2.png, `find`
  // returns the earlier.
  const photos = listOf('//a.ru/2.png', 'http://a.ru/1.png', ' ', 'http://a.ru/2.png');
  const uris = mergeProfilePhotoUris('https://a.ru/1.png', photos);
  expect(uris).toEqual(['https://a.ru/1.png', 'https://a.ru/2.png']);
  const urls = uris.map((uri) => rawProfilePhotoUrl(uri, photos, null));
  expect(urls).toEqual(['http://a.ru/1.png', '//a.ru/2.png']);
  expect(rawProfilePhotoUrl('https://a.ru/3.png', photos, '//a.ru/3.png')).toBe('//a.ru/3.png');
  expect(rawProfilePhotoUrl('https://a.ru/3.png', photos, '//a.ru/4.png')).toBeNull();
});
