/*
 * Walks through the life of a bot in Chromium against the local server: its creation, its one-time
 * token, its keyboard, its description and its editor. The tests share one server, so the
 * description and the owner that are set on bot 301 stay for the tests after them, while the
 * windows are new for each test. Where timing matters, a test holds back the server's answer to
 * one type of request, acts while the page is waiting, and then releases it.
 */
import type { Page } from 'playwright-core';

import { PHONE, STANDING, startApp, TABLET, type App } from './browser';
import { ANYA, ELENA, OLGA } from './people';
import { button, isGone, message, press } from './steps';

const BOT = 301;

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

/**
 * The last match is taken, because a text may stand on the page more than once, as a bot's name
 * does. Finding nothing fails by timeout.
 */
const says = (page: Page, text: string | RegExp) => page.getByText(text).last().waitFor();
/**
 * Digits, a colon and at least 20 word characters or hyphens, as the whole text of an element.
 * Reading it waits until it is there, so a call also serves as the check that a token is shown;
 * two matches at once would be an error.
 */
const shownToken = (page: Page) => page.getByText(/^\d+:[\w-]{20,}$/).textContent();

/** All that the page has stored. */
const kept = async (page: Page) =>
  JSON.stringify(await page.context().storageState({ indexedDB: true }));

test('a bot is created, shows its token once, answers, is changed and deleted', async () => {
  const page = await app.openAs(ANYA, '/bots');
  await says(page, 'Пока нет ботов');
  await press(page, 'Создать бота');
  await page.getByPlaceholder('Имя бота').fill('Попугай');
  await page.getByPlaceholder('Публичное имя, например my_bot').fill('kesha_bot');
  // Waits for the verdict on the name, so that the press below doesn't come ahead of it.
  await says(page, 'Имя свободно');
  await press(page, 'Создать');

  const token = (await shownToken(page))!;
  // The back key mustn't lose the token, which can't be shown again: after it the same one is
  // still there, and the page offers no button to go back either.
  await page.goBack();
  expect(await shownToken(page)).toBe(token);
  expect(await button(page, 'Назад').count()).toBe(0);
  // Cookies, local storage and IndexedDB are searched; session storage isn't part of what
  // Playwright returns here.
  expect(await kept(page)).not.toContain(token);
  await press(page, 'Готово');
  await page.getByRole('button', { name: 'Попугай' }).waitFor();

  // The start parameter of the link has to reach the bot, whose greeting quotes it.
  await page.goto(`${app.server.url}/u/kesha_bot?start=zima`);
  await press(page, 'Запустить бота');
  await says(page, /по ссылке с меткой «zima»/);
  await press(page, 'Проверить кнопку');
  await says(page, 'Кнопка работает');
  await press(page, 'OK');

  await page.getByText('Попугай', { exact: true }).last().click();
  await press(page, 'Настройки бота');
  await page.getByPlaceholder('Название бота').fill('Кеша');
  await press(page, 'Сохранить');
  await page.getByRole('heading', { name: 'Кеша' }).first().waitFor();
  await page.getByPlaceholder('Коротко: что это за бот').fill('Повторяет всё');
  await press(page, 'Сохранить');
  // Going back waits until the button has gone, so that it can't overtake the saving.
  await button(page, 'Сохранить').waitFor(isGone);
  await page.goBack();
  await says(page, 'Повторяет всё');
  // Two quick clicks may send only one command. They are counted after the bot has replied.
  await button(page, 'Отправить /help').dblclick();
  await says(page, /Напишите что-нибудь, и я это повторю/);
  expect(await message(page, '/help').count()).toBe(1);

  await page.goto(`${app.server.url}/bots`);
  await page.getByRole('button', { name: 'Кеша' }).click();
  await press(page, 'Удалить бота');
  await press(page, 'Удалить');
  await says(page, 'Пока нет ботов');
});

test('the rows of a keyboard stay whole on the smallest phone', async () => {
  const week = ['Пн', 'Вт', 'Ср', 'Чт', 'Пт', 'Сб', 'Вс', '🇷🇺'];
  const words = ['Достопримечательности', 'Рестораны', 'Гостиницы'];
  // Eight short labels and three long words, each button with its own text as its data. On a
  // screen 320 wide, eight in a row leave less than 40 for each.
  const rows = [week, words].map((row) => row.map((text) => ({ text, callbackData: text })));
  const { world } = app.server;
  const chat = world.openChat(ANYA, { chatId: BOT, chatType: 'bot' })!;
  world.write(chat, { from: BOT, text: 'Что и когда?', inlineKeyboard: rows });
  const viewport = { width: 320, height: 640 };
  const page = await app.openAs(ANYA, `/chat/bot/${BOT}`, { viewport });
  for (const row of [week, words]) {
    await button(page, row[0]).waitFor();
    const boxes = await Promise.all(row.map((name) => button(page, name).boundingBox()));
    // Buttons in one row share their top edge, so the set of their y values has one member; a
    // button that wrapped to a second line would make it two.
    expect(new Set(boxes.map((box) => box!.y)).size).toBe(1);
  }
});

test('a bot may describe itself at length, with its commands still in reach', async () => {
  const bot = app.server.world.bots.get(BOT)!;
  // Six characters, 85 times: 510 characters on 85 lines, far more than fits on the phone's
  // screen. It is set on the server before the page opens, so the page gets it with its first
  // load.
  bot.description = 'Умею:\n'.repeat(85);
  const page = await app.openAs(OLGA, `/chat/bot/${BOT}`);
  await button(page, 'Запустить бота').waitFor();
  await press(page, 'Команды бота');
  await page.getByText('/today').waitFor();
});

test('a tablet that is turned still shows the new token; back in the form the entries are there', async () => {
  // The settings below are the owner's, so the bot is handed to Anya first.
  app.server.world.bots.get(BOT)!.owner = ANYA;
  const page = await app.openAs(ANYA, '/', { viewport: TABLET, screen: TABLET });
  await page.getByText('Поливайка').click();
  await page.getByText('Напоминает полить цветы').click();
  await press(page, 'Настройки бота');
  await page.getByPlaceholder('Название бота').fill('Лейка');
  // Held before the press, so that the page is still without its token when the user tries to
  // leave.
  app.server.faults.holdAnswers('rotateBotToken');
  await press(page, 'Перевыпустить токен');
  await press(page, 'Перевыпустить');
  // The old one is dead by now.
  await expect.poll(() => app.server.received.at(-1)?.type).toBe('rotateBotToken');
  await press(page, 'Назад');
  await says(page, 'Токен показывается один раз');
  await press(page, 'Отмена');
  // The answer comes after the user has chosen to stay, and the token must still appear.
  app.server.faults.releaseAnswers('rotateBotToken');
  const token = await shownToken(page);
  await page.setViewportSize(STANDING);
  // At a width of 800 the tabs go. Waiting for that makes sure that the layout has really changed
  // before the token is compared.
  await page.getByRole('tablist').waitFor({ state: 'hidden' });
  expect(await shownToken(page)).toBe(token);
  await page.setViewportSize(TABLET);
  await page.getByRole('tablist').waitFor();
  // Two ways out of the form: its own button, and another chat in the list beside it. Both have to
  // ask first.
  for (const leave of [
    () => press(page, 'Назад'),
    () => page.getByText('Максим Дроздов').first().click(),
  ]) {
    await leave();
    await says(page, 'Токен показывается один раз');
    await press(page, 'Отмена');
    // The overlay would catch the next click while it is still fading.
    await page.locator('#zl-action-overlay').waitFor(isGone);
  }
  expect(await shownToken(page)).toBe(token);
  await press(page, 'Готово');
  // The name was typed before the token was renewed and has not been saved; it has to survive the
  // question, the turning and the token.
  expect(await page.getByPlaceholder('Название бота').inputValue()).toBe('Лейка');
});

test.each([
  ['phone', PHONE],
  ['tablet', TABLET],
])(
  'a token that comes while its user is asked whether to leave stays: %s',
  async (size, screen) => {
    const { faults, received } = app.server;
    const page = await app.openAs(ELENA, '/', { viewport: screen, screen });
    await page.getByRole('tab', { name: 'Настройки' }).click();
    await page.getByText('Мои боты').click();
    await press(page, 'Создать бота');
    await page.getByPlaceholder('Имя бота').fill('Эхо');
    // The server is shared by both runs, so the size goes into the name: phone_bot and tablet_bot
    // don't collide.
    await page.getByPlaceholder('Публичное имя, например my_bot').fill(`${size}_bot`);
    await says(page, 'Имя свободно');
    faults.holdAnswers('createBot');
    await press(page, 'Создать');
    // Only once the request has reached the server is there a token to lose by leaving.
    await expect.poll(() => received.at(-1)?.type).toBe('createBot');
    await press(page, 'Назад');
    await says(page, 'Токен показывается один раз');
    // Released while the question is still open: the page has to say that the bot exists, and keep
    // the token for when that sheet is closed.
    faults.releaseAnswers('createBot');
    await says(page, 'Бот создан');
    await page.locator('#zl-action-sheet').getByText('Готово').click();
    await page.locator('#zl-action-overlay').waitFor(isGone);
    await shownToken(page);
    await press(page, 'Готово');
    await page.getByText(`@${size}_bot`).waitFor();
  },
);

test('what is known of a bot reaches its editor as it is, before the server has answered', async () => {
  const { faults, world } = app.server;
  // Text that a trip through an address would spoil: decoded once too often, 100%25 becomes 100%,
  // a plus may turn into a space, and the # would cut off the rest.
  Object.assign(world.bots.get(BOT)!, { owner: ANYA, about: 'Польза: 100%25 + #1' });
  const page = await app.openAs(ANYA, '/bots');
  await button(page, /Поливайка/).waitFor();
  // Held only after the list has been drawn, so the editor can show nothing but what the list
  // already knew.
  faults.holdAnswers('getMyBots');
  await button(page, /Поливайка/).click();
  const about = page.getByPlaceholder('Коротко: что это за бот');
  // Read once and not polled: the text must be there as soon as the field is.
  expect(await about.inputValue()).toBe('Польза: 100%25 + #1');
  faults.releaseAnswers('getMyBots');
});
