/*
 * Drives the profile editor in real browser pages against a server in the same process, whose
 * answers can be held, dropped or delayed. Tests reach the editor through the settings list, type
 * into it, and then check the screen along with what the server received or stored. One app serves
 * them all, so people, saved profiles and the received requests carry over from test to test,
 * while the faults are cleared after each. That is why only the first test can compare the whole
 * list of `setProfile` requests; later ones look at its end.
 */
import type { Page } from 'playwright-core';

import { PHONE, STANDING, startApp, TABLET, type App } from './browser';
import { ANYA, ELENA, GLEB, LYOSHA, MAXIM, TIMUR } from './people';
import { button, isGone, press } from './steps';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());
// Some tests end with answers still held, such as `getProfileForEdit` in the one about the
// question. Left in place, that would stall the editor of the next test.
afterEach(() => app.server.faults.clear());

const career = (page: Page) => page.getByPlaceholder('Кем работаете');
const asks = (page: Page) => page.getByText('Сбросить изменения?');

/**
 * Goes through the list instead of straight to the editor's address, so that `/settings` lies
 * beneath it in the history. The tests that go back, or wait for that address after a save, depend
 * on this.
 */
const openProfile = async (userId: number, viewport = PHONE) => {
  const page = await app.openAs(userId, '/settings', { viewport, screen: viewport });
  await press(page, 'Мой профиль');
  return page;
};

/**
 * Takes in every user's requests since the start, in the order of arrival, and also those whose
 * answers are being held.
 */
const requests = (type: string) =>
  app.server.received.filter((request) => request.type === type).map(({ payload }) => payload);

test('a photo, a birthday and a name are saved together, and others see them', async () => {
  const { faults, world } = app.server;
  // Opened before the edit and never reloaded, so the new name at the end can only reach this page
  // as an update.
  const other = await app.openAs(ANYA, `/chat/user/${MAXIM}`);
  await other.getByText('Максим Дроздов').last().waitFor();
  const page = await openProfile(MAXIM);
  await page.getByPlaceholder('Имя', { exact: true }).fill('Макс');
  // Digits without dots, read as day, month and year: 07 03 1990 is saved as 1990-03-07.
  await page.getByPlaceholder('ДД.ММ.ГГГГ').pressSequentially('07031990');

  // A minute is long enough to look at the disabled button while the upload is still running. The
  // delay must be set before the file is chosen.
  faults.delayUploads(60_000);
  await press(page, 'Изменить фотографию');
  // The wait starts before the press that opens the chooser, and is awaited only afterwards; the
  // event could otherwise pass unnoticed.
  const chooser = page.waitForEvent('filechooser');
  await press(page, 'Изменить фотографию');
  await (await chooser).setFiles('assets/splash.png');
  await page.locator('[aria-label="Изменить фотографию"][aria-busy=true]').waitFor();
  const done = button(page, 'Готово');
  expect(await done.isDisabled(), 'while the photo is under way').toBe(true);
  faults.delayUploads(0);

  // Playwright's click waits for the button to be enabled, and so for the end of the upload.
  await done.click();
  await page.waitForURL(/\/settings$/);
  const { name, about, avatar } = world.people.get(MAXIM)!;
  expect({ name, about }).toMatchObject({ name: 'Макс', about: { birthday: '1990-03-07' } });
  // One request carries all three changes. The surname wasn't touched and isn't sent.
  expect(requests('setProfile')).toEqual([
    { type: 'setProfile', name: 'Макс', birthday: '1990-03-07', logo: avatar },
  ]);
  await other.getByText('Макс Дроздов').last().waitFor();
});

test('a profile that comes late, or only with the next connection, leaves what was typed', async () => {
  const { faults } = app.server;
  faults.holdAnswers('getProfileForEdit');
  const page = await openProfile(ELENA);
  await career(page).fill('Врач');
  // The request has to be with the server before the connection is cut; the empty surname then
  // shows that its answer hasn't arrived.
  await expect.poll(() => requests('getProfileForEdit').length).toBeGreaterThan(0);
  const surname = page.getByPlaceholder('Фамилия');
  expect(await surname.inputValue()).toBe('');
  // The cut comes before the release, so the first answer has no connection left to travel on. The
  // surname can only come from asking again on the next one, and must fill its field without
  // overwriting the career.
  faults.cut(ELENA);
  faults.releaseAnswers('getProfileForEdit');
  await expect.poll(() => surname.inputValue()).toBe('Верескова');
  expect(await career(page).inputValue()).toBe('Врач');

  // What is typed while a save is under way keeps the editor open.
  faults.holdAnswers('setProfile');
  await press(page, 'Готово');
  await page.getByPlaceholder('О себе').fill('Лечу людей');
  faults.releaseAnswers('setProfile');
  // The button being enabled again means that the held save is over, while the description typed
  // during it is still unsaved.
  await button(page, 'Готово').and(page.locator(':enabled')).waitFor();
  faults.answerNext('setProfile', { status: false, error: 'INTERNAL', message: 'Позже' });
  await press(page, 'Готово');
  await page.getByText('Позже').waitFor();
  await page.keyboard.press('Escape');
  await press(page, 'Готово');
  await career(page).waitFor(isGone);
  // These are the refused save and its repetition. Both hold just the description, since the
  // career went out with the save before them and isn't sent twice.
  expect(requests('setProfile').slice(-2)).toEqual(
    Array(2).fill({ type: 'setProfile', description: 'Лечу людей' }),
  );
});

test('a text that is longer than one may type can be corrected', async () => {
  const { about } = app.server.world.people.get(TIMUR)!;
  const bio = 'Учитель. '.repeat(12);
  about.description = bio;
  const { faults } = app.server;
  faults.holdAnswers('getProfileForEdit');
  const page = await openProfile(TIMUR);
  const field = page.getByPlaceholder('О себе');
  // The field has the focus before its text arrives, so the long text lands in a field that is
  // already being edited.
  await field.focus();
  faults.releaseAnswers('getProfileForEdit');
  await expect.poll(() => field.inputValue()).toBe(bio);
  // The text has 108 characters, 12 times 9, well over the limit of 70 that the next test meets.
  // Backspace takes the last space and leaves 107, `!` makes it 108 again, and `?` is refused
  // because the text may not outgrow the length it came with.
  await field.press('Control+End');
  await page.keyboard.press('Backspace');
  await page.keyboard.type('!?');
  expect(await field.inputValue()).toBe(bio.replace(/ $/, '!'));
});

test('a keyboard that composes words stops at the limit, too', async () => {
  const page = await openProfile(MAXIM);
  const field = page.getByPlaceholder('О себе');
  await field.fill('а'.repeat(65));
  // Playwright's own keyboard doesn't compose words, so this goes through the DevTools protocol,
  // which ties the test to Chromium.
  const keyboard = await page.context().newCDPSession(page);
  const length = async () => (await field.inputValue()).length;
  // From 65 letters, the seven of the first word lead to 72 while they are being composed, and
  // committing them cuts the text to 70. The second word starts at the limit: 76, then 70 again.
  for (const text of ['длинное', 'слово!']) {
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: 6, selectionEnd: 6 });
    await expect.poll(length).toBeGreaterThan(70);
    await keyboard.send('Input.insertText', { text });
    await expect.poll(length).toBe(70);
  }
});

test('what another window saves shows here, and what was saved counts although its answer got lost', async () => {
  const { faults } = app.server;
  // Both windows are open before either one saves, so each starts from the same profile.
  const [page, other] = [await openProfile(GLEB), await openProfile(GLEB)];
  await career(other).fill('Лесник');
  await page.getByPlaceholder('О себе').fill('Живу в лесу');
  await press(other, 'Готово');
  await expect.poll(() => career(page).inputValue()).toBe('Лесник');

  faults.dropAnswers('setProfile', 1);
  await press(page, 'Готово');
  await button(page, 'Готово').waitFor(isGone);
  // The editor is still waiting for the dropped answer. Only the new connection lets it find out
  // that the save went through, and leave.
  faults.cut(GLEB);
  await page.waitForURL(/\/settings$/);
  // The career came from the other window, so it doesn't count as a change made here and isn't
  // sent.
  expect(requests('setProfile').at(-1)).toEqual({
    type: 'setProfile',
    description: 'Живу в лесу',
  });

  await press(other, 'Мой профиль');
  await press(other, 'Изменить имя пользователя');
  await other.getByPlaceholder('username').fill('gleb_lesnik');
  await other.getByText('Свободно').waitFor();
  faults.dropAnswers('setUsername', 1);
  await press(other, 'Сохранить');
  // On the screen beneath.
  await other.getByText('@gleb_lesnik', { exact: true }).first().waitFor({ state: 'attached' });
  faults.cut(GLEB);
  await other.waitForURL(/\/edit-profile$/);
});

test('a save that ends while the user is asked about it takes the question away', async () => {
  const { faults } = app.server;
  const page = await openProfile(LYOSHA);
  // The first profile must have arrived before `getProfileForEdit` is held below, or the editor
  // would stay without it.
  await expect.poll(() => page.getByPlaceholder('Имя', { exact: true }).inputValue()).toBe('Лёша');
  await career(page).fill('Пекарь');
  faults.holdAnswers('setProfile');
  // With these held as well, no refetched profile can tell the editor that it is saved; the answer
  // to `setProfile` has to do it.
  faults.holdAnswers('getProfileForEdit');
  await press(page, 'Готово');
  await page.goBack();
  await asks(page).waitFor();
  faults.releaseAnswers('setProfile');
  await page.waitForURL(/\/settings$/);
  await asks(page).waitFor(isGone);
});

test('whoever leaves with something unsaved is asked, but not after being signed out', async () => {
  const page = await openProfile(ANYA);
  await career(page).fill('Пекарь');
  await page.goBack();
  await press(page, 'Отмена');
  await asks(page).waitFor(isGone);
  // Going back has already been tried by the browser, so cancelling must also leave the editor's
  // address in place.
  await page.waitForURL(/\/edit-profile$/);
  expect(await career(page).inputValue()).toBe('Пекарь');
  await page.goBack();
  await press(page, 'Сбросить');
  await page.waitForURL(/\/settings$/);

  await press(page, 'Мой профиль');
  await career(page).fill('Пекарь');
  const { people } = app.server.world;
  const anya = people.get(ANYA)!;
  // The account has to be gone before the cut, so that the reconnecting page finds nobody to sign
  // in as. It is put back afterwards because the world outlives the test.
  people.delete(ANYA);
  app.server.faults.cut(ANYA);
  await page.getByText('Ваш номер телефона').waitFor();
  people.set(ANYA, anya);
  expect(await asks(page).count()).toBe(0);
});

test('a tablet keeps what was typed while it is turned and other editors open', async () => {
  const page = await openProfile(TIMUR, TABLET);
  await career(page).fill('Пекарь');
  await page.setViewportSize(STANDING);
  await page.getByRole('tablist').waitFor({ state: 'hidden' });
  // The finger was in the middle of a word.
  await page.keyboard.type(' и повар');
  await page.setViewportSize(TABLET);
  await page.getByRole('tablist').waitFor();
  expect(await career(page).inputValue()).toBe('Пекарь и повар');

  // This editor opens on top of the profile's, whose unsaved career must survive beneath it
  // through the turn and the saving of the username.
  await press(page, 'Изменить имя пользователя');
  const handle = page.getByPlaceholder('username');
  await handle.fill('timur_bakes');
  await page.setViewportSize(STANDING);
  expect(await handle.inputValue()).toBe('timur_bakes');
  await press(page, 'Сохранить');
  await page.getByText('@timur_bakes').last().waitFor();
  expect(await career(page).inputValue()).toBe('Пекарь и повар');
  await page.setViewportSize(TABLET);
  await press(page, 'Готово');
  await page.waitForURL(/\/settings$/);

  // Nothing in the list leads back to the pane's editor.
  await press(page, 'Мой профиль');
  await career(page).fill('Пекарь');
  await press(page, 'Изменить имя пользователя');
  await handle.waitFor();
  // The username is untouched here; the question is about the career in the editor beneath.
  // Cancelling leaves both editors open, which is why going back leads to the career.
  await press(page, 'Устройства');
  await asks(page).waitFor();
  await press(page, 'Отмена');
  await press(page, 'Назад');
  expect(await career(page).inputValue()).toBe('Пекарь');
  await press(page, 'Устройства');
  await press(page, 'Сбросить');
  await career(page).waitFor(isGone);
  await press(page, 'Мой профиль');
  // Discarding drops the shorter text, and the editor opens with what was saved earlier in this
  // test.
  await expect.poll(() => career(page).inputValue()).toBe('Пекарь и повар');

  // The question waits, too, and a save that ends meanwhile is heard of.
  await career(page).fill('Пекарь');
  // Pressed in the editor itself, this label raises the question, whereas above it was the answer
  // to it.
  await press(page, 'Отмена');
  await asks(page).waitFor();
  await page.setViewportSize(STANDING);
  await press(page, 'Сбросить');
  await expect.poll(() => career(page).inputValue()).toBe('Пекарь и повар');
});
