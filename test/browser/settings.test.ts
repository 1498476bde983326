/*
 * Opens the rows of the settings on a phone, where each takes the whole screen, and on a tablet,
 * where it fills the pane beside the list, then follows invitation keys from copying to a finished
 * sign-up. Registration by invitation is switched on before any page opens. The world is shared,
 * and the two tests about keys use different people, so that the keys used up by one don't change
 * the counts of the other.
 */
import type { Page } from 'playwright-core';

import { PHONE, startApp, TABLET, type App } from './browser';
import { ANYA, MAXIM } from './people';
import { button, isGone, press, restingPlace } from './steps';

let app: App;

beforeAll(async () => {
  app = await startApp();
  app.server.world.invitationMode = 'registration';
});
afterAll(() => app.close());

const onTablet = { viewport: TABLET, screen: TABLET };

/** Each row with the address of its screen; in the pane, the last ones offer no way back. */
const SETTINGS = {
  'Мой профиль': /\/edit-profile$/,
  'Недавние звонки': /\/recent-calls$/,
  Запланированные: /\/scheduled$/,
  'Мои боты': /\/bots$/,
  Устройства: /\/devices$/,
  Приглашения: /\/invites$/,
  'Удалить аккаунт': /\/delete-account$/,
};
const PLACES = {
  'Моя история': /\/user\/1$/,
  Избранное: /\/chat\/user\/1$/,
  'Задать вопрос': /\/chat\/bot\/\d+$/,
};

test('on a phone every row opens its screen, and back leads to where it was left', async () => {
  const page = await app.openAs(ANYA, '/settings');
  for (const [row, address] of Object.entries({ ...SETTINGS, ...PLACES })) {
    await press(page, row);
    await page.waitForURL(address);
    await press(page, 'Назад');
    await page.waitForURL(/\/settings$/);
  }
  const last = button(page, 'Удалить аккаунт');
  // Pressed before the browser has told that the scroll is over.
  const place = await last.evaluate(async (row: HTMLElement) => {
    row.scrollIntoView();
    // Two frames let the scroll take effect but end before the browser reports it as over. The
    // click is made in the page as well, since a trip back to the test would give that report time
    // to arrive.
    for (let frames = 0; frames < 2; frames++) await new Promise(requestAnimationFrame);
    row.click();
    return row.getBoundingClientRect().bottom;
  });
  await page.waitForURL(/\/delete-account$/);
  await page.goBack();
  await page.waitForURL(/\/settings$/);
  // The list must come back scrolled to the same spot, even though it was left before the scroll
  // was reported as finished.
  expect(await restingPlace(last)).toBe(place);
});

test('on a tablet every row opens beside the list, which stays', async () => {
  const page = await app.openAs(ANYA, '/settings', onTablet);
  const nothing = page.getByText('Выберите чат');
  const row = button(page, 'Мой профиль');
  const place = await restingPlace(row);
  await row.click();
  // At phone width the pane covers the list. Widening it again must bring the row back to the very
  // place it had.
  await page.setViewportSize(PHONE);
  await row.waitFor({ state: 'hidden' });
  await page.setViewportSize(TABLET);
  expect(await restingPlace(row), 'with the photo shut').toBe(place);

  for (const row of Object.keys(SETTINGS)) {
    await press(page, row);
    await nothing.waitFor(isGone);
    await press(page, 'Назад');
    await nothing.waitFor();
  }
  // These open without going back in between: the second must replace the first in the pane, and
  // the list with its sign-out row must still be there.
  await press(page, 'Избранное');
  await page.getByText('спальник').waitFor();
  await press(page, 'Задать вопрос');
  await page.getByText('спальник').waitFor(isGone);
  await button(page, 'Выйти').waitFor();
});

/** In a window of their own. */
const signUpWith = async (link: string, phone: string, name: string) => {
  // Only the path of the link is used, and the page opens without anybody signed in.
  const page = await app.open(new URL(link).pathname);
  await page.getByPlaceholder('+7 900 123-45-67').pressSequentially(phone);
  await press(page, 'Получить код');
  // The code is typed at whatever has the focus, so the field must have it first.
  await page.locator('[aria-label="Код подтверждения"]:focus').waitFor();
  await page.keyboard.type('1111');
  await page.getByPlaceholder('Имя', { exact: true }).fill(name);
  await press(page, 'Продолжить');
  await page.getByPlaceholder('username').pressSequentially('zoya_new');
  await page.getByText('Свободно').waitFor();
  await press(page, 'Продолжить');
  return page;
};

const copied = (page: Page) => page.evaluate(() => navigator.clipboard.readText());

test('somebody signs up with a copied key, whose row then tells who it was', async () => {
  const permissions = ['clipboard-read', 'clipboard-write'];
  const page = await app.openAs(MAXIM, '/settings', { ...onTablet, permissions });
  await press(page, 'Приглашения');
  await page.getByText(/Свободных ключей: 5\./).waitFor();
  // Maxim can't make keys himself; the administrator in the next test can.
  expect(await button(page, 'Сгенерировать ещё ключи').count()).toBe(0);
  await button(page, 'Скопировать ключ').first().click();
  // The clipboard is written asynchronously, so it is read until the link is there.
  await expect.poll(() => copied(page)).toMatch(/\/s\/\w{8}$/);
  const guest = await signUpWith(await copied(page), '+70000000041', 'Зоя');
  await guest.getByText('Вас пригласил(а) Максим').waitFor();
  await press(guest, 'Мои приглашения');
  await guest.getByText(/Свободных ключей: 5\./).waitFor();

  // Whoever comes back to the window sees it, even if the server is busy at first.
  app.server.faults.refuseNext('getInviteKeys', ['OVERLOADED'], { retryable: true });
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await page.getByText('Использован · Зоя · Сегодня').waitFor();
  // One of the five keys has been used by the guest, who got five of their own.
  await page.getByText(/Свободных ключей: 4\./).waitFor();
});

test('an administrator makes more keys, and learns of it when the answer is lost', async () => {
  const { faults } = app.server;
  const page = await app.openAs(ANYA, '/invites');
  const keys = button(page, 'Скопировать ключ');
  const mint = () => press(page, 'Сгенерировать ещё ключи');
  await mint();
  // Each success adds five keys: 5 become 10 here. The refused attempt below adds none, and the
  // one whose answer is lost makes it 15.
  await expect.poll(() => keys.count()).toBe(10);

  faults.refuseNext('generateInviteKeys', ['INTERNAL']);
  await mint();
  await page.getByText('Не удалось сгенерировать').waitFor();

  faults.dropAnswers('generateInviteKeys', 1);
  await mint();
  await page.getByText('Не удалось сгенерировать').waitFor(isGone);
  faults.cut(ANYA);
  // Exactly 15 means that the lost request counted once; had it been carried out again after the
  // cut, there would be 20.
  await expect.poll(() => keys.count()).toBe(15);
  // A trial click checks that the button can be pressed again without pressing it, so no more keys
  // are made.
  await button(page, 'Сгенерировать ещё ключи').click({ trial: true });
  expect(await page.getByRole('alert').count()).toBe(0);
});
