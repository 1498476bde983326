/*
 * Checks which link is taken from a message and which host is shown for it.
 */
import { linkDisplayHost, messageLinkUrl } from './messageLink';

const textUrl = (url: string) => ({ type: 'text_url' as const, offset: 0, length: 3, url });

test.each([
  [
    { text: 'см. www.a.ru/?b=1&amp;c=2.', entities: [textUrl('https://b.ru')] },
    'https://www.a.ru/?b=1&c=2',
  ],
  [{ text: 'тут', entities: [textUrl(''), textUrl('b.ru')] }, 'https://b.ru'],
  [{ links: [{ offset: 0, length: 1, url: 'HTTP://c.ru' }] }, 'HTTP://c.ru'],
  [{ attachmentUrl: 'https://d.ru' }, 'https://d.ru'],
  [{ text: 'ничего' }, null],
])('%j leads to %s', (fields, url) => {
  // The rows give only the fields that matter; the id and date are the same for all.
  expect(messageLinkUrl({ id: 1, date: 1, ...fields })).toBe(url);
});

test.each([
  ['https://WWW.Example.org:8080/a?b', 'example.org'],
  ['https://good.ru@evil.ru/', 'evil.ru'],
  ['https://evil.ru\\@good.ru', 'evil.ru'],
  ['https://', 'https://'],
])('%s is shown as %s', (url, host) => {
  // What stands before "@" is no host, a backslash ends the host, and an address without a host
  // comes back whole.
  expect(linkDisplayHost(url)).toBe(host);
});
