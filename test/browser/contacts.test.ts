/*
 * Drives the contacts screen through real pages, while one server, started before the first test,
 * answers them and keeps what it received. The tests count requests of a type in that record, and
 * nothing here empties it, so a test either takes a count beforehand or relies on nothing of that
 * type having come earlier. Planned faults are cleared after each test, but people and messages
 * put into the world stay for the tests that follow.
 */
import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { ANYA, ELENA, MAXIM } from './people';
import { button, isGone, press } from './steps';
import { newPerson } from '../../server/session/accounts';

let app: App;

beforeAll(async () => (app = await startApp()));
afterEach(() => app.server.faults.clear());
afterAll(() => app.close());

const received = (type: string) => app.server.received.filter((one) => one.type === type).length;

const openTab = (page: Page, name: RegExp) => page.getByRole('tab', { name }).click();

const row = (page: Page, name: string) => button(page, new RegExp(name));

test('the address book is sent once its owner and the phone have agreed; a refusal ends the question', async () => {
  const page = await app.openAs(ANYA, '/contacts');
  page.once('dialog', (question) => question.dismiss());
  await press(page, 'Продолжить');
  await page.getByText('Найдите знакомых').waitFor(isGone);
  await page.reload();
  await row(page, 'Максим Дроздов').waitFor();
  // Looked at only after a reload has brought the list, which leaves a wrongly sent address book
  // time to arrive.
  expect(received('saveMobileContacts')).toBe(0);

  const other = await app.openAs(MAXIM, '/contacts');
  // Has to be registered before the press: Playwright dismisses a dialog that nobody listens for,
  // and that would count as a refusal.
  other.once('dialog', (question) => question.accept());
  await press(other, 'Продолжить');
  await expect.poll(() => received('saveMobileContacts')).toBe(1);
  await other.getByText('Найдите знакомых').waitFor(isGone);
});

test('the list outlives a failed load and knows what happened while the connection was away', async () => {
  const { faults, say, world } = app.server;
  const page = await app.openAs(ELENA, '/contacts');
  await row(page, 'Аня Верескова').waitFor();

  const loads = received('getContacts');
  // One refusal more than the two new requests awaited below. If one load came before, the wait
  // ends at the third request, and that one is refused as well, so the row checked afterwards
  // can't come from a fresh answer.
  for (let i = 0; i < 3; i++) faults.refuseNext('getContacts', ['BUSY']);
  await openTab(page, /Чаты/);
  await openTab(page, /Контакты/);
  // The second try means that the first one has failed.
  await expect.poll(() => received('getContacts')).toBeGreaterThan(loads + 1);
  expect(await row(page, 'Аня Верескова').isVisible()).toBe(true);

  const stranger = newPerson({ id: world.newId(), name: 'Яков', lastname: 'Новый' });
  world.people.set(stranger.id, stranger);
  await page.context().setOffline(true);
  // The page is offline before its connection is cut, so it can't reconnect before the stranger
  // has written.
  faults.cut(ELENA);
  say(stranger.id, { chatId: ELENA, chatType: 'user' }, 'Здравствуйте');
  await page.context().setOffline(false);
  await row(page, 'Яков Новый').waitFor();
});

test('a thousand contacts open like ten; the search finds strangers beside them', async () => {
  const { say, world } = app.server;
  // Four digits throughout, so no guest's name is the beginning of another's. Гость 1977 gets the
  // id 6977.
  for (let i = 1000; i < 2000; i++) {
    const person = newPerson({ id: 5000 + i, name: `Гость ${i}` });
    world.people.set(person.id, person);
    say(person.id, { chatId: MAXIM, chatType: 'user' }, 'Привет');
  }
  const page = await app.openAs(MAXIM, '/contacts');
  await row(page, 'Гость 1000').waitFor();
  // Far fewer buttons than guests: rows out of sight must not be in the document.
  expect(await button(page, /Гость/).count()).toBeLessThan(200);

  const search = page.getByRole('searchbox');
  await search.fill('гость 1977');
  await row(page, 'Гость 1977').waitFor();
  await search.fill('@gleb');
  await page.getByText('Глобальный поиск').waitFor();
  await row(page, 'Глеб Ясенев').click();
  await page.waitForURL(/\/chat\/user\/10/);
  await page.goBack();
  await row(page, 'Гость 1000').waitFor();
  expect(await search.inputValue()).toBe('');
});
