/*
 * Walks back and forth through the browser's history and checks which screen each step reaches, on
 * a phone and on tablets where the chat may stand beside the tabs. Each window starts on an empty
 * page, so a step back that lands there proves that the app has left no spare entries behind. Most
 * tests end with that step. Menus, windows and selections must each use up one step back without
 * moving the screen below them.
 */
import type { Locator, Page } from 'playwright-core';

import { PHONE, STANDING, startApp, TABLET, type App } from './browser';
import { ANYA, MAXIM } from './people';
import {
  button,
  choose,
  isGone,
  longPress,
  messageMenu,
  openMenu,
  press,
  restingPlace,
} from './steps';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

const chats = (page: Page) => page.getByPlaceholder('Поиск чатов, каналов и людей');

/** The window was empty before the app came. */
const leavesTheApp = async (page: Page) => {
  // One step only: if an entry of the app were left over, the address would stay in the app and
  // the wait would run out.
  await page.goBack();
  await page.waitForURL('about:blank');
};

/**
 * The message is sent to one fixed user, so the page must be hers. The chat's row in the list may
 * be a button with the same text; the banner is taken as the last.
 */
const pressBanner = async (page: Page, text: string) => {
  app.server.say(MAXIM, { chatId: ANYA, chatType: 'user' }, text);
  await page.getByRole('button').filter({ hasText: text }).last().click();
};

test('nobody comes back to sign-in after signing in, nor to the chats after signing out', async () => {
  const page = await app.open();
  await page.getByPlaceholder('+7 900 123-45-67').pressSequentially('+70000000001');
  await page.getByRole('button', { name: 'Получить код' }).click();
  // The code is typed on the keyboard, not into a locator, so the field must have the focus first.
  await page.locator('[aria-label="Код подтверждения"]:focus').waitFor();
  await page.keyboard.type('1111');
  await chats(page).waitFor();
  // Straight from the chats to the empty page: neither the number nor the code is left in between.
  await leavesTheApp(page);

  const other = await app.openAs(MAXIM, '/');
  await other.getByRole('tab', { name: 'Настройки' }).click();
  await other.getByRole('button', { name: 'Выйти' }).click();
  await other.getByText('Ваш номер телефона').waitFor();
  await leavesTheApp(other);
});

test("after the browser's back button the app's own ways still lead through the app", async () => {
  const page = await app.openAs(MAXIM, '/settings');
  await press(page, 'Устройства');
  await page.waitForURL(/\/devices$/);
  // The browser went back by itself here, without any button of the app. The tab pressed next must
  // still know where it stands.
  await page.goBack();
  await page.getByRole('tab', { name: 'Чаты' }).click();
  await chats(page).waitFor();
  await leavesTheApp(page);
});

test('a banner opens its chat over the notice of a dead link, and back leads to the chats', async () => {
  const page = await app.openAs(ANYA, '/u/nobody_here');
  await page.getByText('Здесь никого нет').waitFor();
  await pressBanner(page, 'Ты где?');
  await page.waitForURL(/\/chat\/user\/2/);
  // The notice of the dead link lies below the chat no more: back goes to the chats, which were
  // never opened before.
  await page.goBack();
  await chats(page).waitFor();
  await leavesTheApp(page);
});

/** A menu and a window, by the button that opens each. */
const partsOfProfile = (page: Page) =>
  [
    ['Ещё', button(page, 'Заблокировать')],
    ['Открыть фото', page.getByRole('dialog')],
  ] as const;

const closesByBack = async (page: Page, name: string, part: Locator) => {
  await press(page, name);
  // Going back before the part is open would leave the screen itself.
  await part.waitFor();
  await page.goBack();
  await part.waitFor(isGone);
};

test('back closes a menu or a window before the screen below it', async () => {
  const page = await app.openAs(ANYA, '/');
  // The same name is pressed twice: first the row in the list, then the header of the chat, which
  // opens the profile.
  await press(page, /^Максим Дроздов/);
  await press(page, /^Максим Дроздов/);
  await page.waitForURL(/\/user\/2$/);
  for (const [name, part] of partsOfProfile(page)) {
    await closesByBack(page, name, part);
    // The address is the same as before, so the step back took only the menu or the window.
    await page.waitForURL(/\/user\/2$/);
    // The next round, and the steps after the loop, begin on a freshly loaded page and must manage
    // with what outlives a reload.
    await page.reload();
  }
  await page.goBack();
  await page.waitForURL(/\/chat\/user\/2$/);
  // The entry of the profile is still ahead and opens it again, without any of the parts closed
  // before.
  await page.goForward();
  await page.waitForURL(/\/user\/2$/);
  await button(page, 'Ещё').last().waitFor();
});

test('on the first page, too, back closes what is open before it leaves the app', async () => {
  const page = await app.openAs(ANYA, '/', { viewport: TABLET, screen: TABLET });
  await press(page, /^Максим Дроздов/);
  await press(page, /^Максим Дроздов/);
  for (const [name, part] of partsOfProfile(page)) await closesByBack(page, name, part);
  // Nothing is open any more, so this step closes the profile and leaves the chat in the pane.
  await page.goBack();
  await button(page, 'Ещё').waitFor(isGone);
  await page.getByPlaceholder('Сообщение').waitFor();
  // Beside the tabs nothing leads back from the chat, above them back does.
  await page.setViewportSize(STANDING);
  await button(page, 'Назад').waitFor();
  await page.goBack();
  await chats(page).waitFor();
  await leavesTheApp(page);
});

test('beside the tabs back ends a selection and closes a message’s menu before it leaves the app', async () => {
  const page = await app.openAs(ANYA, '/', { viewport: TABLET, screen: TABLET });
  await press(page, /^Максим Дроздов/);
  const selection = button(page, 'Отменить выбор');
  // Two ways to end a selection, each tried on a new one. After Escape no entry may be left, or
  // the last step of this test wouldn't leave the app.
  for (const end of [() => page.goBack(), () => page.keyboard.press('Escape')]) {
    await choose(page, 'ставлю воду', 'Выбрать');
    await selection.waitFor();
    await end();
    await selection.waitFor(isGone);
  }
  await openMenu(page, 'ставлю воду');
  await page.goBack();
  await messageMenu(page).waitFor(isGone);
  await leavesTheApp(page);
});

test('whoever has left the chat of a link doesn’t come back to it', async () => {
  const page = await app.openAs(ANYA, '/chat/user/2');
  await openMenu(page, 'ставлю воду');
  await page.goBack();
  await messageMenu(page).waitFor(isGone);
  // The chat was the first page, opened by a link, so there is no list before it in the history;
  // the button leads there all the same.
  await press(page, 'Назад');
  await press(page, /^Елена Верескова/);
  await page.waitForURL(/\/chat\/user\/3$/);
  // After the reload the way back has to be found again; it must lead to the list and not to the
  // first chat.
  await page.reload();
  await page.getByPlaceholder('Сообщение').waitFor();
  await page.goBack();
  await page.waitForURL(app.server.url + '/');
  await chats(page).waitFor();
  await leavesTheApp(page);
});

test('a double press on the way back leads back one screen', async () => {
  const page = await app.openAs(ANYA, '/');
  await press(page, /^Максим Дроздов/);
  await page.waitForURL(/\/chat\/user\/2$/);
  await press(page, /^Максим Дроздов/);
  await page.waitForURL(/\/user\/2$/);
  // The second press comes while the first is still taking effect. If it counted, it would pass
  // the chat and end at the list.
  await button(page, 'Назад').last().dblclick();
  await page.waitForURL(/\/chat\/user\/2$/);
  await press(page, 'Назад');
  await press(page, 'Новый чат');
  await press(page, 'Новый канал');
  await page.waitForURL(/\/new-channel$/);
  await button(page, 'Назад').last().dblclick();
  await page.waitForURL(/\/new-chat$/);
  // A screen reached by a double press must still work: the next one opens from it as usual.
  await press(page, 'Новая группа');
  await page.waitForURL(/\/new-group$/);

  // On a standing tablet the chat covers the list, so back has its button there and the double
  // press is tried again.
  const tablet = await app.openAs(ANYA, '/', { viewport: STANDING, screen: STANDING });
  await press(tablet, /^Максим Дроздов/);
  await chats(tablet).waitFor({ state: 'hidden' });
  await press(tablet, /^Максим Дроздов/);
  await button(tablet, 'Открыть чат').waitFor();
  await button(tablet, 'Назад').dblclick();
  await tablet.getByPlaceholder('Сообщение').waitFor();
  await button(tablet, 'Назад').dblclick();
  // The list is reached and answers presses: the chat opens from it once more.
  await press(tablet, /^Максим Дроздов/);
  await tablet.getByPlaceholder('Сообщение').waitFor();
});

test('beside the tabs a banner opens its chat in the pane', async () => {
  const page = await app.openAs(ANYA, '/', { viewport: TABLET, screen: TABLET });
  await page.getByRole('tab', { name: 'Настройки' }).click();
  await pressBanner(page, 'Ты дома?');
  // The pane shows this text while it is empty, so a chat has taken its place.
  await page.getByText('Выберите чат').waitFor({ state: 'detached' });
  // The settings stay beside it: the banner changed the pane only, not the tab.
  await page.getByText('Звук уведомлений').waitFor();
});

test('what the pane showed is there on a narrow screen, too, once nothing covers it, and back leads to the tabs', async () => {
  const page = await app.openAs(ANYA, '/', { viewport: TABLET, screen: TABLET });
  await page.getByText('Максим Дроздов', { exact: true }).first().click();
  await page.getByRole('textbox').last().waitFor();
  await press(page, 'Новый чат');
  await page.waitForURL(/\/new-chat$/);
  // The window narrows while another screen covers everything, so the chat isn't seen at once but
  // only after the step back.
  await page.setViewportSize(PHONE);
  await page.goBack();
  await page.getByRole('textbox', { name: 'Сообщение' }).waitFor();
  await chats(page).waitFor({ state: 'hidden' });
  await page.goBack();
  await chats(page).waitFor();
});

test('the list stands where it was left', async () => {
  const page = await app.openAs(ANYA, '/');
  const chat = page.getByText('Елена Верескова').first();
  // The mouse has to be over the list for the wheel to move it.
  await chat.hover();
  const before = await restingPlace(chat);
  await page.mouse.wheel(0, 200);
  // Scrolling down moves the row up, so its place gets smaller. Polled, because the wheel doesn't
  // wait for the scrolling to happen.
  await expect.poll(() => restingPlace(chat)).toBeLessThan(before);
  const left = await restingPlace(chat);
  await chat.click();
  await page.waitForURL(/\/chat\/user\/3/);
  await page.goBack();
  await page.waitForURL(/\/$/);
  expect(await restingPlace(chat)).toBe(left);
});

test('back from the profile of a chat that was deleted meanwhile leads to the chats', async () => {
  const page = await app.openAs(ANYA, '/');
  const chat = page.getByText('Николай Вересков', { exact: true });
  const { faults } = app.server;
  // The deletion stays unanswered long enough to open the chat and its profile.
  faults.holdAnswers('deleteChat');
  await longPress(chat, button(page, 'Удалить чат'));
  await press(page, 'Удалить чат');
  await press(page, 'Удалить у себя');
  await press(page, 'Удалить');
  // The row can still be pressed while the server hasn't answered.
  await chat.click();
  await page.getByText('Николай Вересков', { exact: true }).last().click();
  await page.waitForURL(/\/user\/4$/);
  faults.releaseAnswers('deleteChat');
  // The conversation's header and the profile have it, too.
  await expect.poll(() => chat.count()).toBe(3);
  await press(page, 'OK');
  await button(page, 'OK').waitFor(isGone);
  // The conversation between the profile and the list no longer exists, so one step has to pass
  // over it.
  await page.goBack();
  await page.waitForURL(app.server.url + '/');
  await chats(page).waitFor();
});
