/*
 * Checks how the user's own chats and a server answer become one list of rows. `show` runs
 * `matchingChats` and `searchRows` as the screen does and turns the rows into strings, so the
 * tests compare order, kind, key, title and handle at once.
 */
import type { ChatListRow } from '@/chats/selectors/chatRow';
import type { UserSearchHit } from '@/people/types';
import { parseChatKey, type ChatKey } from '@/store/chatKey';
import { keyMap } from '@/store/keyMap';

import { type Found, matchingChats, searchRows } from './searchRows';

const ME = 9;

const chat = (key: ChatKey, title: string, saved = false) =>
  ({ key, ...parseChatKey(key), title, saved }) as ChatListRow;

const CHATS = [
  chat('user:1', 'Анна Ким'),
  chat('group:2', 'Банный день'),
  chat('channel:3', 'Анонсы'),
  chat('bot:4', 'Анкеты'),
  chat('user:5', 'Пётр'),
];

/**
 * With an empty `display_name` the row has to fall back on the first name, "Ян".
 */
const hit = (id: number, display_name: string, handle: string | null = null): UserSearchHit => {
  return { id, display_name, first_name: 'Ян', last_name: '', photo_small: '', handle };
};

/** Each row as "what it is: title @handle". */
const show = (
  query: string,
  { chats = CHATS, ...answer }: Partial<Found> & { chats?: ChatListRow[] },
) =>
  searchRows({
    query,
    matches: matchingChats(chats, query),
    found: { query, people: [], channels: [], bots: [], ...answer },
    ownId: ME,
    users: keyMap([[1, { id: 1, handle: 'anna' }]]),
    bots: { 4: { name: 'Анкеты', handle: 'ankety_bot' } },
  }).map((row) =>
    row.kind === 'header'
      ? row.title
      : `${row.kind} ${row.type}:${row.id} ${row.title}${row.handle ? ` @${row.handle}` : ''}`,
  );

const SAVED = ['Чаты', `chat user:${ME} Избранное`];

// ' АН' is matched as "ан", which is also inside "Банный". Person 4 is left out because `bot:4` is
// listed, and channel 3 because `channel:3` is; channel 1 stays, since `user:1` is another key.
// The own hit gives no person row but brings up "Избранное".
test('everything shows once, the own chats first', () => {
  const rows = show(' АН', {
    people: [
      hit(1, 'Анна Ким'),
      hit(4, 'Анкеты'),
      hit(ME, 'Антон'),
      hit(3, 'Анфиса', 'fisa'),
      hit(6, ''),
    ],
    channels: [3, 1].map((id) => ({ id, title: 'Анонсы', avatar: '' })),
    bots: [hit(4, 'Анкеты'), hit(1, 'Анализ', 'an_bot')],
  });
  expect(rows).toEqual([
    'Чаты',
    `chat user:${ME} Избранное`,
    'chat user:1 Анна Ким @anna',
    'chat group:2 Банный день',
    'chat channel:3 Анонсы',
    'chat bot:4 Анкеты @ankety_bot',
    'Каналы',
    'channel channel:1 Анонсы',
    'Люди',
    'person user:3 Анфиса @fisa',
    'person user:6 Ян',
    'Боты',
    'bot bot:1 Анализ @an_bot',
  ]);
});

test('a chat whose person has no known handle takes it from the search', () => {
  expect(show('пё', { people: [hit(5, 'Пётр', 'petr')] })).toEqual([
    'Чаты',
    'chat user:5 Пётр @petr',
  ]);
});

const self = { people: [hit(ME, 'Антон')] };

// "бра" is only in the middle of "Избранное", so it finds that chat just when it is listed, and a
// listed one shows once. An answer to "ант" still counts for "антон" and the other way round, but
// one to "ян" doesn't.
test.each([
  ['изб', {}, SAVED],
  ['бра', {}, []],
  ['бра', { chats: [chat(`user:${ME}`, 'Избранное', true)] }, SAVED],
  ['изб', { chats: [chat(`user:${ME}`, 'Избранное', true)] }, SAVED],
  ['антон', { ...self, query: 'ант' }, SAVED],
  ['ант', { ...self, query: 'антон' }, SAVED],
  ['антон', { ...self, query: 'ян' }, []],
])('the chat with oneself, case %#: "%s"', (query, sources, rows) => {
  expect(show(query, sources)).toEqual(rows);
});
