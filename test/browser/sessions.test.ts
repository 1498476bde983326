/*
 * Ends sessions from another device, by deleting the account and by signing out in another tab,
 * and checks which pages land on the phone screen. All tests share one world, so their order
 * matters: Anya and Lyosha are deleted along the way and can't be used after that, while Maxim's
 * deletions all fail and leave him for the last test.
 */
import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { ANYA, ELENA, LYOSHA, MAXIM } from './people';
import { button, isGone, press } from './steps';

let app: App;

beforeAll(async () => (app = await startApp()));
afterEach(() => app.server.faults.clear());
afterAll(() => app.close());

const signedOut = (page: Page) => page.waitForURL(/\/phone$/);

test('a device ends the session of another one, which signs out before its user', async () => {
  const [page, other] = [await app.openAs(ANYA), await app.openAs(ANYA, '/chat/user/2')];
  await other.getByRole('textbox').waitFor();
  await page.goto(`${app.server.url}/devices`);

  app.server.faults.refuseNext('revokeSession', ['BUSY']);
  // The first round is refused and shows its notice; `null` marks the second, which goes through
  // and has no notice to close.
  for (const answer of ['Не удалось завершить сеанс', null]) {
    await press(page, 'Завершить сеанс');
    await press(page, 'Завершить');
    if (!answer) break;
    await page.getByText(answer).waitFor();
    await press(page, 'OK');
    // The overlay has to be gone before the next round, or it would catch the press meant for the
    // page.
    await page.locator('#zl-action-overlay').waitFor(isGone);
  }
  await signedOut(other);
  await button(page, 'Завершить сеанс').waitFor(isGone);
  await page.getByText('(это устройство)').waitFor();

  // It can't come back with what it still has.
  await other.reload();
  await signedOut(other);
});

/**
 * `run` can be repeated on the same page. Its two presses share a label, and waiting for the
 * question in between makes the second one confirm it.
 */
const deletion = async (userId: number) => {
  const page = await app.openAs(userId, '/delete-account');
  const run = async () => {
    await press(page, 'Удалить аккаунт');
    await page.getByText('Удалить аккаунт?').waitFor();
    await press(page, 'Удалить аккаунт');
  };
  return { page, run };
};

test('a deletion that was refused, is under way or got lost is told as that', async () => {
  const { faults } = app.server;
  const { page, run } = await deletion(MAXIM);
  const expectNotice = async (title: string) => {
    await page.getByText(title, { exact: true }).waitFor();
    await press(page, 'OK');
    await page.locator('#zl-action-overlay').waitFor(isGone);
  };

  faults.refuseNext('deleteAccount', ['BUSY']);
  await run();
  await expectNotice('Не удалось удалить аккаунт');
  faults.answerNext('deleteAccount', { status: true, inProgress: true });
  await run();
  await expectNotice('Удаление уже выполняется');

  faults.answerNext('deleteAccount', { status: true, inProgress: true });
  faults.holdAnswers('deleteAccount');
  await run();
  // The request must have reached the server before the network goes. Then the outcome is unknown
  // and the notice says that no answer came, whereas the next try, made offline, is never sent and
  // is told as having no connection.
  await expect.poll(() => app.server.received.at(-1)?.type).toBe('deleteAccount');
  await page.context().setOffline(true);
  faults.cut(MAXIM);
  await expectNotice('Ответ не пришёл');
  await run();
  await expectNotice('Нет связи');
  await page.context().setOffline(false);
  faults.clear();

  // Back online first, so that the next request gets through and meets the refusal.
  await expect.poll(() => app.server.world.people.get(MAXIM)?.online).toBe(true);
  faults.refuseNext('deleteAccount', ['UNAUTHORIZED']);
  await run();
  await press(page, 'Войти заново');
  await signedOut(page);
  // The sign-out came from the refused session, not from a deletion.
  expect(app.server.world.people.get(MAXIM)?.deleted).toBe(false);
});

test('a deleted account signs out everywhere, and friends keep what it wrote', async () => {
  // Both pages are open before the deletion, so neither learns of it by loading.
  const [friend, tablet] = [await app.openAs(ELENA), await app.openAs(ANYA)];
  await friend.getByText('Аня Верескова').first().waitFor();
  await tablet.getByText('Максим Дроздов').first().waitFor();
  const { page, run } = await deletion(ANYA);
  await run();
  await signedOut(page);
  await signedOut(tablet);
  await friend.getByText('Удалённый аккаунт').first().click();
  await friend.waitForURL(/\/chat\/user\/1/);
});

test('an answer that never comes leaves nobody in a deleted account', async () => {
  app.server.faults.dropAnswers('deleteAccount');
  const { page, run } = await deletion(LYOSHA);
  await run();
  await signedOut(page);
  await expect.poll(() => page.getByText('Ответ не пришёл').count()).toBe(0);
});

test('a tab whose user leaves in another one signs out, and the next user stays signed in', async () => {
  const page = await app.openAs(ELENA, '/chat/user/2');
  // A tab in the same browser context shares its local storage, whereas each `openAs` above stands
  // for a separate device.
  const other = await page.context().newPage();
  await other.goto(`${app.server.url}/settings`);
  await press(other, 'Выйти');
  await signedOut(other);
  await signedOut(page);

  const session = ['secure:auth_jwt', app.server.tokenFor(MAXIM)] as const;
  await other.evaluate(([key, jwt]) => localStorage.setItem(key, jwt), session);
  for (const tab of [other, page]) {
    await tab.reload();
    await button(tab, 'Новый чат').waitFor();
  }
  // The first user's sign-out must not clear the token that was stored after it, even once both
  // tabs have loaded again.
  expect(await page.evaluate(([key]) => localStorage.getItem(key), session)).toBe(session[1]);
});
