/*
 * Checks how links are cut out of plain text, with splitLinks and firstLink run on the same input,
 * and which written addresses openableAddress lets through.
 */
import { firstLink, openableAddress, splitLinks } from './links';

const links = (text: string) =>
  splitLinks(text)
    .filter(({ type }) => type === 'link')
    .map(({ value }) => value);

test.each([
  ['до www.ozero.ru. После', ['www.ozero.ru']],
  ['HTTPS://A.ru/x,y, и http://b.ru/?a=1#c.', ['HTTPS://A.ru/x,y', 'http://b.ru/?a=1#c']],
  ['словоhttps://a.ru', ['https://a.ru']],
  ['https://a.ru/путь', ['https://a.ru/']],
  ['http://localhost:8080/x https://озеро.рф https://a.museums https://a.b a.ru', []],
  [
    `https://${'a'.repeat(256)}.ru https://${'a'.repeat(257)}.ru`,
    [`https://${'a'.repeat(256)}.ru`],
  ],
  ['', []],
])('links in %j', (text, expected) => {
  expect(links(text)).toEqual(expected);
  expect(firstLink(text)).toBe(expected[0] ?? null);
  const segments = splitLinks(text).map(({ value }) => value);
  // Whoever draws the segments relies on this: joined in order they give back the text unchanged.
  expect(segments.join('')).toBe(text);
  expect(segments).not.toContain('');
});

// Digits after the colon make "a.ru:8080/x" a host with a port, not a scheme.
test.each([
  ['https://a.ru/x', 'https://a.ru/x'],
  [' a.ru/x ', 'https://a.ru/x'],
  ['a.ru:8080/x', 'https://a.ru:8080/x'],
  ['mailto:anna@a.ru', 'mailto:anna@a.ru'],
  ['TEL:+79990000000', 'TEL:+79990000000'],
  ['javascript:alert(1)', null],
  ['\njavascript:alert(1)', null],
  ['intent://a.ru#Intent;end', null],
  ['file:///sdcard/x', null],
  ['geo:55.7,37.6', null],
  ['', null],
])('the address %j opens %j', (written, opened) => {
  expect(openableAddress(written)).toBe(opened);
});
