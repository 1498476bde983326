/*
 * Feeds addresses to parseInternalLink and compares the whole route, or null, with the expected
 * one, once config holds the two hosts that count as the service's own.
 */
import { config } from '@/lib/config';

import { parseInternalLink } from './internalLinks';

// This can follow the import, since the hosts are read from config at each call.
beforeAll(() => {
  Object.assign(config, {
    webBaseUrl: 'https://chat.example/chat',
    shortLinkBaseUrl: 'https://short.example',
  });
});

const page = (code: string) => ({ pathname: '/s/[code]', params: { code } });
const person = (handle: string, more = {}) => ({
  pathname: '/u/[handle]',
  params: { handle, ...more },
});

test.each([
  ['https://short.example/s/AbC1', page('AbC1')],
  ['HTTP://me:pw@www.Chat.Example:80//chat/s/AbC1/?x=1#y', page('AbC1')],
  ['short.example/s/a%2Fb', page('a/b')],
  [' short.example/u/%40anna ', person('anna')],
  ['https://short.example/u/news?utm=1&post=42', person('news', { post: '42' })],
  ['https://short.example/u/some_bot?start=from-web#x', person('some_bot', { start: 'from-web' })],
  ['https://short.example/u/news?post=../x&start=%', person('news')],
  ['https://short.example/u/@', null],
  ['https://short.example/s/', null],
  ['https://short.example/s/a/b', null],
  ['https://short.example/S/a', null],
  ['https://short.example/s/%', null],
  ['https://short.example.com/s/a', null],
  ['https://short.example@other.ru/s/a', null],
  ['ftp://short.example/s/a', null],
  ['mailto:anna@short.example/s/a', null],
  ['short.example:443/s/a', null],
  ['', null],
  [7, null],
])('%j', (address, route) => expect(parseInternalLink(address)).toEqual(route));
