// @vitest-environment jsdom
import { chatsActions } from '@/chats/slice';

import {
  createBot,
  deleteBot,
  fetchBotInfo,
  loadMyBots,
  rotateBotToken,
  searchBotsByHandle,
  setBotAvatar,
  setBotDescription,
  setBotName,
} from './requests';
import { signedIn } from '../../test/signedIn';

const BOT = 301;
const MADE = { ok: true };
/**
 * Only what the tests compare: toMatchObject lets an outcome have more fields than these.
 */
const refused = (code: string) => ({ ok: false, refused: true, code });

let app: Awaited<ReturnType<typeof signedIn>>;
beforeEach(async () => {
  app = await signedIn(1);
});
afterEach(() => app.close());

/**
 * Undefined until a lookup or a change has put the bot into the store.
 */
const stored = () => app.state().chats.bots[BOT];

test('a bot is looked up; only its commands are lost when the server leaves them out', async () => {
  const { dispatch, server, sent } = app;
  expect(await dispatch(fetchBotInfo(BOT, { opening: true }))).toBe('found');
  expect(await dispatch(fetchBotInfo(BOT))).toBe('found');
  // Without opening, the field is left out of the request and not sent as false.
  expect(sent('getBotInfo')).toEqual([{ botId: BOT, opening: true }, { botId: BOT }]);
  const full = stored()!;
  expect(full).toMatchObject({ name: 'Поливайка', handle: 'polivaika_bot', verified: false });
  expect(full.commands).toContainEqual({ command: 'help', description: 'Что я умею' });

  // Only the last one survives: null is no record, and 5 is no text for a command. Its description
  // 7 can't be read either, but that merely becomes an empty text.
  const commands = [null, { command: 5 }, { command: 'go', description: 7 }];
  const bot = { id: BOT, handle: null, about: 'Поливает', description: {}, commands };
  server.faults.answerNext('getBotInfo', { status: true, bot });
  await dispatch(fetchBotInfo(BOT));
  const changed = { ...full, about: 'Поливает', commands: [{ command: 'go', description: '' }] };
  // The name that was left out, the null handle and the unreadable description leave the stored
  // values as they were.
  expect(stored()).toEqual(changed);

  // For about, null is a value and clears the text, unlike a field that is missing. Missing
  // commands become an empty list.
  server.faults.answerNext('getBotInfo', { status: true, bot: { id: BOT, about: null } });
  await dispatch(fetchBotInfo(BOT));
  expect(stored()).toEqual({ ...changed, about: null, commands: [] });
});

// Only a confirmed answer without a bot means that there is none. A status of 1 isn't true, a bot
// without a confirmation doesn't count, and one without an id can't be read. None of them may
// leave anything in the store.
test.each([
  ['notFound', { status: true }],
  ['failed', { status: 1 }],
  ['failed', { status: false, bot: { id: BOT, name: 'Нет' } }],
  ['failed', { bot: { id: BOT, name: 'Нет' } }],
  ['failed', { status: true, bot: { name: 'Нет' } }],
])('a lookup ends as "%s" after %j', async (outcome, reply) => {
  app.server.faults.answerNext('getBotInfo', reply);
  expect(await app.dispatch(fetchBotInfo(BOT))).toBe(outcome);
  expect(stored()).toBeUndefined();
});

test('bots are found by their handle, and only those without a name are looked up', async () => {
  const { dispatch, server, sent } = app;
  // One hit for each path: the user is filtered out, 55 has its name from the store below, 301 is
  // looked up with success, and 56 is looked up but stays nameless, so its handle stands in for
  // the name.
  const results = [
    { kind: 'user', id: 1, handle: 'polina' },
    { kind: 'bot', id: 55, handle: 'poet_bot' },
    { kind: 'bot', id: BOT, handle: 'polivaika_bot' },
    { kind: 'bot', id: 56, handle: 'pogoda_bot' },
  ];
  dispatch(chatsActions.botInfoLoaded({ botId: 55, name: 'Поэт', avatar: '/poet.png' }));
  server.faults.answerNext('searchHandles', { status: true, results });
  const found = await dispatch(searchBotsByHandle('po'));
  expect(found).toMatchObject([
    { id: 55, display_name: 'Поэт', photo_small: '/poet.png', handle: 'poet_bot', kind: 'bot' },
    { id: BOT, display_name: 'Поливайка' },
    { id: 56, display_name: '@pogoda_bot', photo_small: '' },
  ]);
  expect(sent('getBotInfo').map(({ botId }) => botId)).toEqual([BOT, 56]);

  // A blank prefix ends before the request, so the count of searches stays at one.
  expect(await dispatch(searchBotsByHandle(' '))).toEqual([]);
  expect(sent('searchHandles')).toHaveLength(1);
});

test('a bot is made, changed and deleted; the store learns what the server confirms', async () => {
  const { dispatch, server, state } = app;
  const created = await dispatch(createBot(' Эхо ', 'echo_test_bot'));
  // The throw narrows the type, so that bot and token can be read below, and it shows the code if
  // the creation fails.
  if (!created.ok) throw new Error(created.code);
  const { bot, token } = created;
  expect(bot).toMatchObject({ name: 'Эхо', handle: 'echo_test_bot', privacy: true });
  expect((await dispatch(loadMyBots())).bots).toContainEqual(bot);

  // The name counts as the server gives it back, without the spaces that were typed.
  expect(await dispatch(setBotName(bot.id, ' Повтор '))).toMatchObject({
    ok: true,
    name: 'Повтор',
  });
  expect(await dispatch(setBotDescription(bot.id, { about: 'Повторяет' }))).toMatchObject(MADE);
  expect(await dispatch(setBotAvatar(bot.id, '/echo.png'))).toMatchObject(MADE);
  const known = { name: 'Повтор', about: 'Повторяет', avatar: '/echo.png' };
  // Making the bot stored nothing about it: these three fields come from the three changes above.
  expect(state().chats.bots[bot.id]).toEqual(known);
  expect(app.sent('setBotDescription')).toEqual([{ botId: bot.id, about: 'Повторяет' }]);

  // Confirmed, but without the name that the reader needs, so the change counts as failed.
  server.faults.answerNext('setBotName', { status: true });
  expect(await dispatch(setBotName(bot.id, 'Нет'))).toMatchObject(refused('UNKNOWN'));
  server.faults.refuseNext('setBotDescription', ['INVALID_ABOUT']);
  expect(await dispatch(setBotDescription(bot.id, { about: 'Нет' }))).toMatchObject(
    refused('INVALID_ABOUT'),
  );
  app.loseAnswer('setBotAvatar');
  expect(await dispatch(setBotAvatar(bot.id, ''))).toMatchObject({ ok: false, code: 'NETWORK' });
  // After an unreadable answer, a refusal and a lost answer, the store still has what was
  // confirmed last.
  expect(state().chats.bots[bot.id]).toEqual(known);

  const renewed = await dispatch(rotateBotToken(bot.id));
  expect(renewed).toMatchObject({ ok: true, token: expect.not.stringContaining(token) });
  // The whole state is searched, not just the bots, since a token may not be kept anywhere in it.
  expect(JSON.stringify(state())).not.toContain(`${bot.id}:`);
  expect(await dispatch(deleteBot(bot.id))).toMatchObject(MADE);
  expect(await dispatch(deleteBot(bot.id))).toMatchObject(refused('NOT_FOUND'));
});

test('a bot whose creation was never answered is there, with a token that works', async () => {
  const { dispatch, server } = app;
  // The server makes the bot and only its answer is lost. createBot then finds the bot in the list
  // and renews the token, so the token it returns must be the one the server now has.
  app.loseAnswer('createBot');
  const made = await dispatch(createBot('Эхо', 'echo_test_bot'));
  if (!made.ok) throw new Error(made.code);
  expect(server.world.bots.get(made.bot.id)).toMatchObject({ name: 'Эхо', token: made.token });
  // Its token stays with whoever has it, also when nobody can say whether the bot was there before.
  for (const isListed of [false, true]) {
    // Here the bot of that name and handle is older than the attempt. Whether the earlier list
    // shows it or can't be had, the token must not be renewed, or its holder would be locked out.
    app.loseAnswer('createBot');
    if (!isListed) {
      for (let i = 0; i < 2; i++) server.faults.refuseNext('getMyBots', ['INTERNAL']);
    }
    expect(await dispatch(createBot('Эхо', 'echo_test_bot'))).toMatchObject({ ok: false });
    expect(server.world.bots.get(made.bot.id)?.token).toBe(made.token);
  }
});
