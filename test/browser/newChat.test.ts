// New chats, groups and channels from their first press on, and reports.
import type { Page } from 'playwright-core';

import { startApp, TABLET, type App } from './browser';
import { ANYA, ELENA, MAXIM } from './people';
import { button, choose, isGone, message, press } from './steps';

const PHOTO = 'assets/icon.png';

let app: App;

beforeAll(async () => (app = await startApp()));
// One server serves the whole run, so a delay, a refusal or a held answer left over from one test
// would otherwise hit the next.
afterEach(() => app.server.faults.clear());
afterAll(() => app.close());

/**
 * This counts from the start of the server and over all its clients, as the log isn't emptied
 * between tests. The fixed numbers expected below hold because no earlier test sends the same
 * type.
 */
const sent = (type: string) => app.server.received.filter((one) => one.type === type).length;

const openNewChat = async (page: Page) => {
  await press(page, 'Новый чат');
  await page.getByPlaceholder('Поиск по имени или @юзернейму').waitFor();
};

test('people and bots are found and written to', async () => {
  const page = await app.openAs(ELENA);
  await openNewChat(page);
  // The cursor stands in the field already.
  await page.keyboard.type('дрозд');
  await press(page, /Максим Дроздов/);
  await page.waitForURL(/\/chat\/user\/2/);
  await page.goBack();
  await openNewChat(page);
  await page.keyboard.type('@poliv');
  await press(page, /@polivaika_bot · бот/);
  await page.waitForURL(/\/chat\/bot\/\d+$/);
});

test('a group is made once, with its photo and members, however impatient its maker is', async () => {
  const { faults } = app.server;
  const page = await app.openAs(ANYA);
  const member = await app.openAs(MAXIM);
  await openNewChat(page);
  await press(page, 'Новая группа');
  const create = button(page, 'Создать');
  await page.getByPlaceholder('Название группы').fill(' Дача ');

  // A minute is longer than filling in the rest of the form takes, so the photo is still under way
  // when the button is looked at.
  faults.delayUploads(60_000);
  // Waiting starts before the press and is awaited after it; a listener set up afterwards could
  // miss the event.
  const chooser = page.waitForEvent('filechooser');
  await press(page, 'Добавить фото');
  await (await chooser).setFiles(PHOTO);
  await page.getByPlaceholder('Добавить участников').fill('макс');
  await press(page, /Максим Дроздов/);
  await page.getByText('Участников выбрано: 1').waitFor();
  // The name and the member are in place by now, so the photo is the one thing left that can keep
  // the button disabled. The state is read at once, without waiting.
  expect(await create.isDisabled(), 'while the photo is under way').toBe(true);
  faults.delayUploads(0);
  await button(page, 'Изменить фото').waitFor();

  // With the answer held back, both clicks of the double click fall while the first request is
  // still open, which is when a second group could be made.
  faults.holdAnswers('createRoom');
  await create.dblclick();
  await expect.poll(() => sent('createRoom')).toBe(1);
  faults.releaseAnswers('createRoom');
  await page.waitForURL(/\/chat\/group\/\d+/);
  await page.getByText('Дача', { exact: true }).last().waitFor();
  // Counted again after the group has opened, since the poll above is content with the first
  // moment at which the count is 1 and would not see a second request that came later.
  expect(sent('createRoom')).toBe(1);

  // The member's page was opened before the group existed and isn't loaded anew, so the group has
  // to reach it by itself.
  await member.getByText('Дача', { exact: true }).click();
  await member.waitForURL(/\/chat\/group\/\d+/);
});

test('what fails can be tried again as it stands; what comes late opens nothing', async () => {
  const { faults } = app.server;
  const page = await app.openAs(ANYA, '/', { viewport: TABLET, screen: TABLET });
  await openNewChat(page);
  await press(page, 'Новый канал');
  await page.keyboard.type('Рассада');
  faults.refuseNext('createChannel', ['INTERNAL']);
  await press(page, 'Создать');
  // A refused request is counted too, which is why the next attempt is expected to make it 2.
  await expect.poll(() => sent('createChannel')).toBe(1);
  await expect.poll(() => button(page, 'Создать').isEnabled()).toBe(true);
  expect(await page.getByPlaceholder('Название канала').inputValue()).toBe('Рассада');

  faults.holdAnswers('createChannel');
  await press(page, 'Создать');
  await expect.poll(() => sent('createChannel')).toBe(2);
  // The maker leaves while the answer is still held, so the channel comes into being after its
  // form is gone.
  await page.goBack();
  await page.getByPlaceholder('Поиск по имени или @юзернейму').waitFor();
  // Taken before the release, so that one more load of the list, say the fourth after three, shows
  // that the late answer was dealt with. Only after that does it mean something that no chat has
  // opened.
  const loads = sent('getMyChannels');
  faults.releaseAnswers('createChannel');
  await expect.poll(() => sent('getMyChannels')).toBe(loads + 1);
  await page.goBack();
  await page.getByText('Рассада', { exact: true }).waitFor();
  await page.getByText('Выберите чат').waitFor();

  await openNewChat(page);
  await press(page, 'Новый канал');
  await page.keyboard.type('Урожай');
  // The counterpart to the late answer: nothing is held here and the maker stays, so the pane's
  // request to choose a chat has to give way.
  await press(page, 'Создать');
  await page.waitForURL(({ pathname }) => pathname === '/');
  await page.getByText('Выберите чат').waitFor(isGone);
});

test('a reported message goes when the server hides it, here and on other devices', async () => {
  const { faults, say } = app.server;
  // The server is told the recipient, while the page's address names the other person: Elena
  // writes to Anya, and Anya reads it under Elena's number.
  const chat = { chatId: ANYA, chatType: 'user' } as const;
  say(ELENA, chat, 'Добрый день');
  say(ELENA, chat, 'Грубость');
  const page = await app.openAs(ANYA, `/chat/user/${ELENA}`);
  const tablet = await app.openAs(ANYA, '/', { viewport: TABLET, screen: TABLET });
  await choose(page, 'Грубость', 'Пожаловаться');
  expect(await button(page, 'Отправить жалобу').isDisabled()).toBe(true);
  await page.getByRole('radio', { name: 'Насилие' }).click();

  // The first report fails, and the second press goes out without the reason being chosen again,
  // so the form must have kept it.
  faults.refuseNext('messageReport', ['INTERNAL']);
  await press(page, 'Отправить жалобу');
  await page.getByText('Не удалось отправить жалобу').waitFor();
  await press(page, 'OK');
  await press(page, 'Отправить жалобу');
  await page.getByText('Жалоба отправлена').waitFor();
  await press(page, 'OK');
  await message(page, 'Грубость').waitFor(isGone);
  await message(page, 'Добрый день').waitFor();
  // The tablet never opened this chat. It stands at the list, where the earlier message has to
  // show now that the later one is hidden.
  await tablet.getByText('Добрый день', { exact: true }).waitFor();
});
