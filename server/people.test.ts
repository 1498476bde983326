/*
 * Tests profiles, contacts, share links and bots through the server's own protocol. Connected
 * clients send requests with `ask` and wait for pushed events with `next`, while `events` shows
 * what has arrived so far. Most checks let one person act and then look through the eyes of
 * another, which shows both what is passed on and what is refused. They build on the small world
 * set up first, in which only Anna and Ilya have written to each other.
 */
import { randomUUID } from 'node:crypto';

import type { Message } from '@/messages/types';

import { serveTests } from './testServer';

const ANNA = 1;
const ILYA = 2;
const VERA = 3;
const PETR = 4;

/**
 * Vera and Petr have no conversation, and the tests rely on that: they must be missing from Ilya's
 * contacts, and Vera must not hear of Anna's changes. Another conversation here can break those
 * expectations.
 */
const context = serveTests({
  people: [
    { id: ANNA, phone: '+70000000001', name: 'Анна Соколова', seenMinutesAgo: 5 },
    { id: ILYA, name: 'Илья Громов', seenMinutesAgo: 60 },
    { id: VERA, name: 'Вера Громова', seenMinutesAgo: 60 },
    { id: PETR, name: 'Пётр Алёшин', seenMinutesAgo: 60 },
  ],
  groups: [],
  channels: [],
  bots: [],
  conversations: [
    { kind: 'user', between: [ANNA, ILYA], lines: [{ from: ANNA, minutesAgo: 9, text: 'Тут?' }] },
    { kind: 'saved', of: ILYA, lines: [{ from: ILYA, minutesAgo: 8, text: 'Купить хлеб' }] },
  ],
});

/**
 * The clients come back in the order of the ids, whichever connects first, so they can be taken
 * apart by position.
 */
const connectAll = (...people: number[]) => Promise.all(people.map(context.connect));

test('people are found by any part of their name; contacts are those one has written with', async () => {
  const [ilya] = await connectAll(ILYA);
  const search = async (query: string) => {
    const hits = await ilya.ask<{ id: number }[]>('globalUserSearch', {
      query,
      count: 50,
      offset: 0,
    });
    return hits.map(({ id }) => id);
  };
  // The space at the end doesn't matter, and both Громов and Громова contain the rest.
  expect(await search('гром ')).toEqual([ILYA, VERA]);
  // Neither case, nor the order of the words, nor ё against е makes a difference: this finds Пётр
  // Алёшин.
  expect(await search('АЛЕШИН пе')).toEqual([PETR]);
  // A query without letters finds nobody rather than everybody.
  expect(await search('.')).toEqual([]);

  // The list must have exactly one entry, so Ilya's saved messages don't make him a contact of his
  // own.
  const contacts = await ilya.ask('getContacts', { offset: 0, limit: 200 });
  expect(contacts).toMatchObject([{ id: ANNA, name: 'Анна Соколова', phone: '+70000000001' }]);
});

test('a changed profile is told to acquaintances, and each photo joins the history', async () => {
  const [anna, ilya, vera] = await connectAll(ANNA, ILYA, VERA);
  // Read straight from the server's world before the change, to recognise the old photo in the
  // history later.
  const [earlier] = context.server.world.people.get(ANNA)!.photos;
  const target = { targetType: 'user', id: ANNA };

  const logo = '/media/new.png';
  // February has no 30th day, so the request is refused; the next one differs in a valid date.
  expect(await anna.ask('setProfile', { birthday: '1990-02-30' })).toEqual({
    status: false,
    error: 'BAD_BIRTHDAY',
  });
  expect(await anna.ask('setProfile', { name: 'Аня', birthday: '1990-02-28', logo })).toEqual({
    status: true,
  });
  // The event names only the id, so the new details have to be asked for. The surname stays
  // although only the first name was sent.
  expect((await ilya.next('changeUserProfileHappened')).data).toEqual({ user: { id: ANNA } });
  expect(await ilya.ask('getUsers', { userIds: [ANNA] })).toMatchObject([
    { name: 'Аня Соколова', avatar: logo, avatarLarge: logo },
  ]);
  // Checked after Ilya's event has arrived; before that, an empty list would prove little.
  expect(vera.events.filter(({ type }) => type === 'changeUserProfileHappened')).toEqual([]);
  expect(await anna.ask('getProfileForEdit')).toMatchObject({
    profile: { name: 'Аня', lastname: 'Соколова', birthday: '1990-02-28', logo },
  });

  const photos = () => ilya.ask('getProfilePhotos', target);
  // The newest photo comes first. The same removal then fails for Ilya and succeeds for Anna,
  // since the photos are hers.
  expect(await photos()).toMatchObject({ photos: [{ original: logo }, { original: earlier }] });
  const removal = { ...target, url: earlier };
  expect(await ilya.ask('deleteProfilePhoto', removal)).toMatchObject({ status: false });
  expect(await anna.ask('deleteProfilePhoto', removal)).toEqual({ status: true });
  expect(await photos()).toMatchObject({ photos: [{ original: logo }] });
});

test('a link leads back to whom it was made for', async () => {
  const [anna, ilya] = await connectAll(ANNA, ILYA);
  const { url } = await anna.ask<{ url: string }>('getShareLink', { kind: 'user', id: VERA });
  // Only the part after "/s/" is the code. Anna makes the link, Ilya opens it, and it leads to
  // Vera.
  const [, code] = url.split('/s/');
  expect(await ilya.ask('resolveShareLink', { code })).toEqual({
    status: true,
    kind: 'user',
    userId: VERA,
  });
  expect(await ilya.ask('resolveShareLink', { code: 'nothing' })).toMatchObject({ status: false });
});

test('a bot obeys its owner only', async () => {
  const [anna, ilya] = await connectAll(ANNA, ILYA);
  // The spaces around the name are there to be trimmed, as the later look at the bot shows.
  const wanted = { name: ' Садовник ', handle: 'sad_bot' };
  const { bot } = await anna.ask<{ bot: { id: number } }>('createBot', wanted);
  const botId = bot.id;
  expect(await ilya.ask('setBotName', { botId, name: 'Мой' })).toMatchObject({ status: false });
  expect(await anna.ask('setBotDescription', { botId, about: 'Поливает' })).toEqual({
    status: true,
    about: 'Поливает',
  });
  // The name proves that Ilya's attempt changed nothing, the description that Anna's did.
  expect(await ilya.ask('getBotInfo', { botId, opening: true })).toMatchObject({
    bot: { id: botId, name: 'Садовник', handle: 'sad_bot', about: 'Поливает' },
  });
  await anna.ask('deleteBot', { botId });
  // A deleted bot is no error: the answer succeeds but has no bot in it.
  expect(await ilya.ask('getBotInfo', { botId })).toEqual({ status: true });
});

test('a new bot has a program behind it that answers commands and buttons', async () => {
  const [anna] = await connectAll(ANNA);
  const wanted = { name: 'Том & Джерри', handle: 'tom_bot' };
  const { bot } = await anna.ask<{ bot: { id: number } }>('createBot', wanted);
  const say = async (text: string) => {
    await anna.ask('message', { message: { toBot: bot.id, localId: randomUUID(), text } });
    // Passes over messages from anybody but the bot, such as Anna's own. It ends only when the bot
    // answers.
    for (;;) {
      const { message } = (await anna.next('message')).data as { message: Message };
      if (message.from === bot.id) return message;
    }
  };
  const { id, text, inlineKeyboard } = await say('/start zima');
  // The name comes back with & escaped, followed by the word after /start; the `s` flag lets the
  // pattern run across line breaks.
  expect(text).toMatch(/Том &amp; Джерри.*zima/s);
  // The first button of the first row.
  const [[{ callbackData }]] = inlineKeyboard!;
  const answer = await anna.ask('botCallback', { messageId: id, callbackData });
  expect(answer).toMatchObject({ status: true, toast: 'Кнопка работает' });
  expect((await say('2 < 3')).text).toBe('2 &lt; 3');
});
