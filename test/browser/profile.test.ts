/*
 * Checks profiles from the outside: what they show before the server answers, how they lead to the
 * chat and back, copying of handles and links, and muting and blocking across two windows. One
 * server serves all the tests and its log isn't emptied, so a count of requests spans the whole
 * run. Answers are held or refused through the server's faults to make the slow and the failing
 * case certain. The helpers wait for a notice or a question to disappear as well as to come,
 * because the same text may appear again right after.
 */
import type { Page } from 'playwright-core';

import { startApp, TABLET, type App } from './browser';
import { ANYA, MAXIM, NIKOLAI } from './people';
import { button, press } from './steps';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

const heading = (page: Page, name: string) =>
  page.getByRole('heading', { name, exact: true }).last();
const notice = async (page: Page, title: string) => {
  await page.getByText(title, { exact: true }).waitFor();
  await press(page, 'OK');
  // Without this wait a second notice of the same title could be mistaken for the one just
  // dismissed, as when a link is copied twice in a row.
  await page.getByText(title, { exact: true }).waitFor({ state: 'detached' });
};
const copied = (page: Page) => page.evaluate(() => navigator.clipboard.readText());

test('a profile shows at once what is known, opens the photos of the chat, and leads back to it', async () => {
  const page = await app.openAs(ANYA, '/');
  await page.getByRole('button', { name: /Максим Дроздов/ }).click();
  await page.getByPlaceholder('Сообщение').waitFor();
  const requests = ['getUsers', 'getProfilePhotos', 'getUserWall', 'getChatMedia'];
  // With these answers held, the name and the handle on the profile can come only from what the
  // app knows already.
  requests.forEach((type) => app.server.faults.holdAnswers(type));
  await heading(page, 'Максим Дроздов').click();
  await button(page, 'Открыть чат').waitFor();
  await heading(page, 'Максим Дроздов').waitFor();
  await page.getByText('@max_drozd', { exact: true }).waitFor();
  // The photos are opened only now, because the requests that bring them were among those held.
  requests.forEach((type) => app.server.faults.releaseAnswers(type));

  await button(page, 'Открыть фото').nth(1).click();
  await page.getByText('2 из 2', { exact: true }).waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  await press(page, 'Открыть чат');
  await page.waitForURL(/\/chat\/user\/2/);
  // A single step back leads from the chat to the list, so opening the chat from the profile must
  // not leave the profile, or a second copy of the chat, in between.
  await page.goBack();
  await page.getByPlaceholder('Поиск чатов, каналов и людей').waitFor();
});

test('handles and links are copied; whoever has no handle gets a link once', async () => {
  const permissions = ['clipboard-read', 'clipboard-write'];
  const page = await app.openAs(ANYA, `/user/${MAXIM}`, { permissions });
  await press(page, 'Скопировать имя пользователя');
  await notice(page, 'Имя скопировано');
  expect(await copied(page)).toBe('@max_drozd');

  await page.goto(`${app.server.url}/user/${NIKOLAI}`);
  const copyLink = async () => {
    await press(page, 'Ещё');
    await press(page, 'Скопировать ссылку');
  };
  app.server.faults.refuseNext('getShareLink', ['INTERNAL']);
  await copyLink();
  await notice(page, 'Не удалось получить ссылку');
  await copyLink();
  await notice(page, 'Ссылка скопирована');
  await copyLink();
  await notice(page, 'Ссылка скопирована');
  expect(await copied(page)).toContain('/s/');
  // Three presses, two requests: the first is refused, the second brings the link, and the third
  // has to use the link already there.
  expect(app.server.received.filter(({ type }) => type === 'getShareLink')).toHaveLength(2);
});

test('two windows agree on who is muted and blocked, and nobody is who wasn’t', async () => {
  const [page, other] = await Promise.all([
    app.openAs(ANYA, `/user/${NIKOLAI}`),
    app.openAs(ANYA, `/user/${NIKOLAI}`),
  ]);
  await press(page, 'Отключить уведомления');
  await button(other, 'Включить уведомления').waitFor();

  // The menu item and the button that confirms bear the same words, so the question has to be on
  // the screen before the second press and gone before the menu is opened again.
  const block = async () => {
    await press(page, 'Ещё');
    await press(page, 'Заблокировать');
    await page.getByText('Заблокировать пользователя?').waitFor();
    await press(page, 'Заблокировать');
    await page.getByText('Заблокировать пользователя?').waitFor({ state: 'detached' });
  };
  // The first attempt is refused. The second finds the same menu item again, so a failed attempt
  // must not leave the person shown as blocked.
  app.server.faults.refuseNext('blockUser', ['INTERNAL']);
  await block();
  await block();
  await expect
    .poll(async () => {
      // The menu is opened afresh in each round and its state read at once. Closing it completely
      // matters, since the next round begins by pressing the button that opens it.
      await press(other, 'Ещё');
      const isBlocked = await button(other, 'Разблокировать').isVisible();
      await other.keyboard.press('Escape');
      await button(other, 'Поделиться').waitFor({ state: 'detached' });
      return isBlocked;
    })
    .toBe(true);
});

test('on a tablet a sender’s profile opens in the pane, and their chat takes its place', async () => {
  const page = await app.openAs(ANYA, '/', { viewport: TABLET, screen: TABLET });
  await page.getByRole('button', { name: /Поход без нытья/ }).click();
  await button(page, /^Открыть профиль Лёша/)
    .last()
    .click();
  await heading(page, 'Лёша Рябинин').waitFor();
  await page.getByRole('tab', { name: 'История', selected: true }).waitFor();
  // Back from the profile the group's messages have to be there again, as the next step opens the
  // same sender from one of them.
  await press(page, 'Назад');
  await button(page, /^Открыть профиль Лёша/)
    .last()
    .click();
  await press(page, 'Открыть чат');
  await page.getByPlaceholder('Сообщение').waitFor();
  await heading(page, 'Лёша Рябинин').waitFor();
});
