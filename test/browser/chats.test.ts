/*
 * Tests the list of chats in a browser: how it reorders, swipes, searches, changes between phone
 * and tablet layout, and copes with a lost connection. `row` and `firstRow` find chats on the
 * screen, while `write` has the server say something in another person's name, so no window is
 * needed for the sender. All tests share one app, and messages, pins and deletions stay in its
 * world; only faults are cleared after each test.
 */
import type { Page } from 'playwright-core';

import { PHONE, startApp, TABLET, type App } from './browser';
import { moveFingers } from './fingers';
import { ANYA, ELENA, GLEB, MAXIM, TIMUR } from './people';
import { button, drag, isGone, longPress, press, withoutLongPress } from './steps';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());
afterEach(() => app.server.faults.clear());

/**
 * The title must match a whole piece of text inside the button, so a preview that merely mentions
 * the name isn't taken for the chat.
 */
const row = (page: Page, title: string) =>
  page
    .getByRole('button')
    .filter({ has: page.getByText(title, { exact: true }) })
    .first();

/**
 * Chats are told from other buttons by the time they show, such as 12:34.
 */
const firstRow = (page: Page) =>
  page
    .getByRole('button')
    .filter({ hasText: /\d\d:\d\d/ })
    .first();

const pressTab = (page: Page, name: RegExp) => page.getByRole('tab', { name }).click();

const write = (from: number, to: number, text: string) =>
  app.server.say(from, { chatId: to, chatType: 'user' }, text);

test('a new message moves its chat up, counts, and shows a banner that opens the chat', async () => {
  const page = await app.openAs(ANYA);
  await row(page, 'Елена Верескова').waitFor();
  write(ELENA, ANYA, 'Ты где?');
  await expect.poll(() => firstRow(page).textContent()).toMatch(/Елена Верескова.*Ты где\?.*3/);

  // Away from the list, the message can be noticed only by its banner. Going back later must lead
  // here and not to the list.
  await pressTab(page, /Настройки/);
  // The ampersand has to arrive as typed, not as an HTML entity.
  write(MAXIM, ANYA, 'Я дома & жду');
  const banner = page.getByRole('button', { name: /Максим Дроздов/ }).last();
  await banner.getByText('Я дома & жду').waitFor();
  await banner.click();
  await page.waitForURL(/\/chat\/user\/2/);
  await page.goBack();
  await page.getByText('Звук уведомлений').waitFor();
});

test('a long press and a swipe pin, mute and delete chats', async () => {
  const page = await app.openAs(MAXIM);
  const anya = row(page, 'Аня Верескова');
  await longPress(anya, button(page, 'Закрепить'));
  await press(page, 'Закрепить');
  await expect.poll(() => firstRow(page).textContent()).toContain('Аня Верескова');
  // The swipe below moves the mouse by raw coordinates. Unlike a locator's click, that doesn't
  // wait for an overlay to get out of the way.
  await page.locator('#zl-action-overlay').waitFor(isGone);

  // Measured only now, since pinning has moved the row to the top.
  const box = (await anya.boundingBox())!;
  const [x, y] = [box.x + box.width - 40, box.y + box.height / 2];
  await page.mouse.move(x, y);
  // The button stays down during the whole drag, which could otherwise be taken for a long press
  // and open the menu.
  await withoutLongPress(page, async () => {
    await page.mouse.down();
    await drag(page, { x, y }, [-200, 0]);
    await page.mouse.up();
  });
  await press(page, 'Удалить');
  await press(page, 'Удалить у меня и у Аня Верескова');
  await press(page, 'Удалить');
  await press(page, 'OK');
  await anya.waitFor(isGone);
});

test('what a quick, slanting swipe uncovers can be pressed at once', async () => {
  const page = await app.openAs(ANYA, '/', { hasTouch: true });
  const { x, y, width, height } = (await row(page, 'Даша Верескова').boundingBox())!;
  const [right, middle] = [x + width - 30, y + height / 2];
  await withoutLongPress(page, () =>
    moveFingers(page, [{ from: [right, middle], to: [right - 300, middle + 90] }], 6, 16),
  );
  await button(page, 'Удалить').waitFor();
  // The tap lands where the swipe began, at the right edge, where the uncovered button now is.
  await page.touchscreen.tap(right, middle);
  await page.getByText(/^Удалить у меня/).waitFor();
});

test('a search finds chats, channels, people and bots', async () => {
  const page = await app.openAs(ELENA);
  const search = page.getByRole('searchbox');
  await search.fill('п');
  await page.getByText('Чаты', { exact: true }).last().waitFor();
  await search.fill('@poliv');
  await page.getByText('@polivaika_bot · бот').click();
  await page.waitForURL(/\/chat\/bot\//);
  await page.goBack();
  expect(await search.inputValue()).toBe('');
});

test('what is open stays open when the window changes its width', async () => {
  const page = await app.openAs(ANYA, '/', { viewport: TABLET, screen: TABLET });
  await page.getByText('Выберите чат').waitFor();
  await row(page, 'Елена Верескова').click();
  await page.getByText('Выберите чат').waitFor(isGone);

  const list = page.getByRole('searchbox');
  await page.setViewportSize(PHONE);
  await list.waitFor({ state: 'hidden' });
  await page.setViewportSize(TABLET);
  await list.waitFor();
  expect(await page.getByText('Выберите чат').count()).toBe(0);

  await page.setViewportSize(PHONE);
  await press(page, 'Назад');
  await list.waitFor();
  await page.setViewportSize(TABLET);
  await page.getByText('Выберите чат').waitFor();

  // A phone that is unfolded: the chat moves only where there is room beside it.
  const field = page.getByRole('textbox', { name: 'Сообщение' });
  // On the tablet the chat moves into the pane beside the list: the path becomes "/", the field
  // loses the focus and the typed letter goes nowhere, leaving "Мам". At 841 by 701 the chat keeps
  // its own screen and its focus, so the same letter makes "Мама".
  for (const [size, path, text] of [
    [TABLET, '/', 'Мам'],
    [{ width: 841, height: 701 }, '/chat/user/3', 'Мама'],
  ] as const) {
    await page.setViewportSize(PHONE);
    await row(page, 'Елена Верескова').click();
    await page.waitForURL(/\/chat\/user\/3/);
    await field.fill('Мам');
    await page.setViewportSize(size);
    await page.waitForURL(({ pathname }) => pathname === path);
    await page.keyboard.type('а');
    await expect.poll(() => field.inputValue()).toBe(text);
    await page.setViewportSize(PHONE);
    await press(page, 'Назад');
    await list.waitFor();
  }
});

test('without a connection the stored chats are there, and the screen says why they stand still', async () => {
  const page = await app.openAs(ANYA);
  const notice = page.getByText('Нет связи — подключаемся…');
  // The reload further down has only this stored copy to show, so it must be written before the
  // connection goes.
  await page.waitForFunction(() => !!localStorage.getItem('chatcache:1:1:index'));

  await page.context().setOffline(true);
  // Being offline stops new connections, and the cut ends the one that is open.
  app.server.faults.cut();
  await notice.waitFor();
  await page.context().setOffline(false);
  await notice.waitFor(isGone);

  // The handler takes the socket and never passes it on to the server, so the reloaded page gets
  // no answers although the page itself loads. Only sockets opened from now on are caught, hence
  // the reload.
  await page.routeWebSocket(/socket\.io/, (socket) => void socket);
  await page.reload();
  await notice.waitFor();
  await row(page, 'Елена Верескова').click();
  await page.waitForURL(/\/chat\/user\/3/);
});

test('the list keeps its place for those who read further down', async () => {
  const page = await app.openAs(ANYA, '/', { viewport: { width: 412, height: 500 } });
  const placeOf = async (title: string) => (await row(page, title).boundingBox())!.y;
  // Puts this chat at the top edge of the view. The first message then moves the topmost visible
  // row away, the second a row below it, and neither may shift what is being read.
  await row(page, 'Тимур Валеев').evaluate((element) => element.scrollIntoView());
  const place = await placeOf('Избранное');
  for (const [who, text] of [
    [TIMUR, 'Я первый на экране'],
    [GLEB, 'А я ниже'],
  ] as const) {
    write(who, ANYA, text);
    await page.getByText(text).first().waitFor();
    // A jump that should not happen can't be waited for, so the list gets time to make it.
    await page.waitForTimeout(500);
    expect(await placeOf('Избранное')).toBe(place);
  }
});

test('a press opens the chat that it began on, whatever moves meanwhile', async () => {
  const page = await app.openAs(ANYA);
  await row(page, 'Тихие маршруты').hover();
  await withoutLongPress(page, async () => {
    await page.mouse.down();
    write(ELENA, ANYA, 'Подвиньтесь');
    // The rows must have moved under the resting mouse before it is released, or the test would
    // prove nothing.
    await page.getByText('Подвиньтесь').waitFor();
    await page.mouse.up();
  });
  await page.waitForURL(/\/channel\/201/);
});

test('a picture that can’t be loaded is an empty disc until the next connection', async () => {
  const page = await app.openAs(ANYA);
  const portraits = '**/media/portrait/**';
  await page.route(portraits, (route) => route.abort('internetdisconnected'));
  await page.reload();
  const elena = row(page, 'Елена Верескова');
  await elena.waitFor();
  await elena.locator('img').waitFor(isGone);

  await page.unroute(portraits);
  // Allowing the pictures again doesn't bring them back by itself; the cut forces a new
  // connection, and with it another try.
  app.server.faults.cut(ANYA);
  await elena.locator('img').waitFor();
});
