/*
 * Plays through a channel's settings, roles, ownership and import in a browser, mostly with
 * several people's windows open at once. A test opens its pages with `app.openAs`, acts by the
 * labels on the screen, then looks at what the windows show or at the server's own `world` and
 * `received`. One app serves the whole run and only its faults are cleared in between, so a title
 * or a role changed by one test is still there for the next, and the order of the tests matters.
 * Held answers stretch moments that would otherwise pass too quickly to look at.
 */
import type { Page } from 'playwright-core';

import { startApp, TABLET, type App } from './browser';
import { ANYA, GLEB, LYOSHA, MAXIM, OLGA } from './people';
import { button, isGone, press } from './steps';
import { archive } from '../../server/content/archive';
import { TestClient } from '../../server/testClient';

const PLANTS = 202;
const TRAILS = 201;
const PHOTOS = 203;

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());
// The server is shared, so an answer still held or a refusal not yet used up would otherwise hit
// the next test.
afterEach(() => app.server.faults.clear());

const title = (page: Page) => page.getByPlaceholder('Название канала');
const description = (page: Page) => page.getByPlaceholder(/^Описание/);
const save = (page: Page) => button(page, 'Сохранить');

/**
 * Goes through the menu of the page itself, unlike the `choose` from `./steps`, which also takes
 * the message that the action is for.
 */
const choose = async (page: Page, action: string) => {
  await press(page, 'Ещё');
  await press(page, action);
};

/**
 * Covers everybody's edits since the app started, oldest first. Nothing here empties the list, so
 * only the first test can compare it whole; a later one has to look at its end.
 */
const edits = () =>
  app.server.received
    .filter(({ type }) => type === 'editChannel')
    .map(({ payload }) => payload as object);

test('a channel is renamed, muted, handed over and deleted, and all windows follow', async () => {
  const phone = await app.openAs(OLGA, `/channel/${PLANTS}`);
  const tablet = await app.openAs(ANYA, '/', { viewport: TABLET, screen: TABLET });
  await tablet.getByText('Плющик', { exact: true }).first().click();
  for (const page of [phone, tablet]) await press(page, 'Информация о канале');
  // ANYA now has two windows, so the mute pressed in one can be seen to reach the other.
  const second = await app.openAs(ANYA, `/channel-info/${PLANTS}`);

  await press(tablet, 'Отключить уведомления канала');
  await button(second, 'Включить уведомления канала').waitFor();

  await choose(tablet, 'Настройки канала');
  await title(tablet).fill(' Плющ ');
  await press(tablet, 'Сохранить');
  for (const page of [phone, second, tablet]) {
    await page.getByRole('heading', { name: 'Плющ', exact: true }).last().waitFor();
  }
  // The list is compared whole: one save made one request, the spaces around the title are cut
  // off, and the description, which wasn't touched, isn't sent along.
  expect(edits()).toEqual([{ type: 'editChannel', channelId: PLANTS, title: 'Плющ' }]);

  await choose(tablet, 'Настройки канала');
  // Typed but not saved. The handover below changes what this open screen offers, and the text has
  // to survive that.
  await description(tablet).fill('О цветах');
  await choose(phone, 'Передать владение');
  await press(phone, 'Аня Верескова');
  await press(phone, 'Передать');
  await phone.getByText('Владение передано').waitFor();
  await press(phone, 'OK');
  await button(tablet, 'Удалить канал').waitFor();
  expect(await description(tablet).inputValue()).toBe('О цветах');

  await choose(phone, 'Сложить права и покинуть канал');
  await press(phone, 'Сложить и выйти');
  await phone.waitForURL(new RegExp(`/channel/${PLANTS}$`));
  await phone.getByRole('textbox').waitFor(isGone);

  await press(tablet, 'Удалить канал');
  await press(tablet, 'Удалить');
  await tablet.getByText('Выберите чат').waitFor();
  // These two windows stood on screens of the deleted channel and are led to the start page. The
  // tablet shows its empty pane instead.
  for (const page of [second, phone]) await page.waitForURL(`${app.server.url}/`);
  for (const page of [second, phone, tablet])
    await page.getByText('Плющ', { exact: true }).waitFor(isGone);
});

test('settings wait for the channel, and close only when all that was typed is saved', async () => {
  const { faults, world } = app.server;
  // With both answers held the form has no channel yet. Save must stay off even though a title is
  // typed, and the late answer may fill in the description but not overwrite the title.
  for (const type of ['getMyChannels', 'getChannelInfo']) faults.holdAnswers(type);
  const page = await app.openAs(LYOSHA, `/edit-channel/${TRAILS}`);
  await title(page).fill('Тропы');
  expect(await save(page).isDisabled()).toBe(true);
  for (const type of ['getMyChannels', 'getChannelInfo']) faults.releaseAnswers(type);
  await expect.poll(() => description(page).inputValue()).toMatch(/^Куда уехать/);
  expect(await title(page).inputValue()).toBe('Тропы');

  // Long enough to keep the photo busy while Save is looked at: an upload under way mustn't block
  // saving the title.
  faults.delayUploads(60_000);
  // Listening starts before the press and is awaited only after it; otherwise the chooser could
  // open while nobody listens.
  const chooser = page.waitForEvent('filechooser');
  await press(page, 'Изменить фото');
  await (await chooser).setFiles('assets/splash.png');
  await page.locator('[aria-label="Изменить фото"][aria-busy=true]').waitFor();
  expect(await save(page).isDisabled()).toBe(false);
  const earlier = world.channels.get(TRAILS)!.avatar;
  // The avatar changes without a press on Save, so the photo is stored apart from the rest of the
  // form.
  faults.delayUploads(0);
  await expect.poll(() => world.channels.get(TRAILS)!.avatar).not.toBe(earlier);

  // The description is cleared while the first save is still unanswered. That answer therefore
  // finds unsaved text and must leave the screen open with Save usable again; only the second save
  // closes it.
  faults.holdAnswers('editChannel');
  await press(page, 'Сохранить');
  await description(page).fill('');
  faults.releaseAnswers('editChannel');
  await save(page).and(page.locator(':enabled')).waitFor();
  await press(page, 'Сохранить');
  await page.waitForURL(`${app.server.url}/`);
  expect(world.channels.get(TRAILS)).toMatchObject({ title: 'Тропы', description: '' });
  // Each save sends just what differs from the last saved state. An emptied description counts as
  // a change and goes out as an empty string.
  expect(edits().slice(-2)).toEqual([
    { type: 'editChannel', channelId: TRAILS, title: 'Тропы' },
    { type: 'editChannel', channelId: TRAILS, description: '' },
  ]);
});

test('whoever loses their role finds what they had typed once they have it again', async () => {
  const { server } = app;
  const owner = new TestClient(server, server.tokenFor(LYOSHA));
  await owner.next('start');
  const give = (role: 'admin' | null) =>
    owner.ask('setChannelRole', { channelId: TRAILS, userId: GLEB, role });
  const page = await app.openAs(GLEB, `/edit-channel/${TRAILS}`);
  // A filled title means the channel has arrived, so what follows is an edit of loaded settings
  // and not text typed ahead of them, as in the test above.
  await expect.poll(() => title(page).inputValue()).not.toBe('');
  await title(page).fill('Пути');
  await give(null);
  await page.getByText(/Раздел доступен только/).waitFor();
  expect(await save(page).count()).toBe(0);
  await give('admin');
  await expect.poll(() => title(page).inputValue()).toBe('Пути');
  owner.close();
});

test('a handover that fails is told, also when nobody knows yet who is on the staff', async () => {
  const { faults } = app.server;
  // A refusal is good for one request. This one meets the request made on opening the screen, the
  // next one the request made by the menu item, which has no list of the staff to fall back on.
  faults.refuseNext('getChannelRoles', ['FORBIDDEN']);
  const page = await app.openAs(LYOSHA, `/channel-info/${TRAILS}`);
  await button(page, 'Добавить бота').waitFor();
  faults.refuseNext('getChannelRoles', ['FORBIDDEN']);
  await choose(page, 'Передать владение');
  await page.getByText(/Не удалось передать владение/).waitFor();
  await press(page, 'OK');
  await choose(page, 'Передать владение');
  // This time the staff could be loaded, and only the transfer itself fails. GLEB is there to be
  // picked because the test before gave him his role back.
  faults.refuseNext('transferChannelOwnership', ['FORBIDDEN']);
  await press(page, 'Глеб Ясенев');
  await press(page, 'Передать');
  await page.getByText(/Не удалось передать владение/).waitFor();
});

test('whoever has gone on learns that their channel could not be deleted', async () => {
  const { faults, received } = app.server;
  const page = await app.openAs(LYOSHA, `/edit-channel/${TRAILS}`);
  faults.refuseNext('deleteChannel', ['INTERNAL']);
  // Refused and held together: the failure is already decided, but the page hears of it only once
  // its user has left the settings.
  faults.holdAnswers('deleteChannel');
  await press(page, 'Удалить канал');
  await press(page, 'Удалить');
  await expect.poll(() => received.at(-1)?.type).toBe('deleteChannel');
  await press(page, 'Назад');
  await page.waitForURL(`${app.server.url}/`);
  faults.releaseAnswers('deleteChannel');
  await page.getByText('Не удалось удалить канал').waitFor();
});

test('roles that are given and taken show at once at the others who run the channel', async () => {
  const owner = await app.openAs(ANYA, `/channel-roles/${PHOTOS}`);
  const admin = await app.openAs(MAXIM, `/channel-roles/${PHOTOS}`, { viewport: TABLET });
  const all = [owner, admin];
  // Locators look for their element when they are used, so they can be made before this person has
  // a role or shows up in either window.
  const rows = all.map((page) => page.getByRole('button').filter({ hasText: 'Тимур Валеев' }));

  await owner.getByPlaceholder('Поиск пользователя').fill('Тимур');
  await rows[0].click();
  await press(owner, /^Модератор/);
  await Promise.all(rows.map((row) => row.filter({ hasText: 'Модератор' }).waitFor()));
  expect(await owner.getByPlaceholder('Поиск пользователя').inputValue()).toBe('');

  // Admins are above moderators only.
  await rows[1].click();
  // `count()` doesn't wait. Once this button is there the menu is open, and the missing one is
  // truly missing, not just late.
  await button(admin, 'Убрать из администрации').waitFor();
  expect(await button(admin, 'Сделать администратором').count()).toBe(0);
  await press(admin, 'Убрать из администрации');
  await Promise.all(rows.map((row) => row.waitFor(isGone)));

  const row = owner.getByRole('button').filter({ hasText: 'Максим Дроздов' });
  // After the refusal the row must still say that he is an administrator, which the filter below
  // checks before the same change is tried again.
  app.server.faults.refuseNext('setChannelRole', ['INTERNAL']);
  await row.click();
  await press(owner, 'Сделать модератором');
  await owner.getByText('Не удалось изменить роль').waitFor();
  await press(owner, 'OK');
  await row.filter({ hasText: 'Администратор' }).click();
  await press(owner, 'Сделать модератором');
  await admin.getByText('Раздел доступен только владельцу и администраторам канала').waitFor();
  await row.click();
  await press(owner, 'Сделать администратором');
  await admin.getByPlaceholder('Поиск пользователя').waitFor();
});

test('an import shows how far it is, asks once at a time, and can be stopped', async () => {
  const page = await app.openAs(ANYA, `/channel-import/${PHOTOS}`);
  const { faults, received, world } = app.server;
  const link = page.getByPlaceholder('vash_kanal');
  await link.fill('что-то');
  await press(page, 'Начать импорт');
  await page.getByText(/Не похоже на ссылку публичного канала/).waitFor();
  await link.fill(' https://t.me/vash_kanal ');
  await page.getByText(/Не похоже на ссылку/).waitFor(isGone);
  await press(page, 'Начать импорт');
  await page.getByText('@vash_kanal').waitFor();
  await page.getByText('Переносим историю').waitFor();
  expect(await link.inputValue()).toBe('');

  const polls = () => received.filter(({ type }) => type === 'getChannelImportStatus').length;
  faults.holdAnswers('getChannelImportStatus');
  const before = polls();
  // One request goes out and its answer is held. The count must still be the same when the server
  // has reached the next phase, which shows that the page doesn't ask again before it is answered.
  await expect.poll(polls).toBe(before + 1);
  const running = world.channels.get(PHOTOS)!.import!;
  // One post short of the whole archive, so the history is finished with the next one instead of
  // being waited for from the start.
  running.imported = archive.length - 1;
  await expect.poll(() => running.phase).toBe('follow');
  expect(polls()).toBe(before + 1);
  faults.releaseAnswers('getChannelImportStatus');
  await page.getByText('Слежу за новыми постами').waitFor();

  await press(page, 'Остановить импорт');
  await page.getByText('Импорт остановлен').waitFor();
  await button(page, 'Начать импорт').waitFor();
  expect(await button(page, 'Остановить импорт').count()).toBe(0);
});
