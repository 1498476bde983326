import type { Page } from 'playwright-core';

import { startApp, TABLET, type App } from './browser';
import { ANYA, GLEB, LYOSHA, OLGA } from './people';
import { button, isGone, press } from './steps';
import { TestClient } from '../../server/testClient';

const PLANTS = 202;
const TRAILS = 201;

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());
afterEach(() => app.server.faults.clear());

const title = (page: Page) => page.getByPlaceholder('Название канала');
const description = (page: Page) => page.getByPlaceholder(/^Описание/);
const save = (page: Page) => button(page, 'Сохранить');

const choose = async (page: Page, action: string) => {
  await press(page, 'Ещё');
  await press(page, action);
};

const edits = () =>
  app.server.received
    .filter(({ type }) => type === 'editChannel')
    .map(({ payload }) => payload as object);

test('a channel is renamed, muted, handed over and deleted, and all windows follow', async () => {
  const phone = await app.openAs(OLGA, `/channel/${PLANTS}`);
  const tablet = await app.openAs(ANYA, '/', { viewport: TABLET, screen: TABLET });
  await tablet.getByText('Плющик', { exact: true }).first().click();
  for (const page of [phone, tablet]) await press(page, 'Информация о канале');
  const second = await app.openAs(ANYA, `/channel-info/${PLANTS}`);

  await press(tablet, 'Отключить уведомления канала');
  await button(second, 'Включить уведомления канала').waitFor();

  await choose(tablet, 'Настройки канала');
  await title(tablet).fill(' Плющ ');
  await press(tablet, 'Сохранить');
  for (const page of [phone, second, tablet]) {
    await page.getByRole('heading', { name: 'Плющ', exact: true }).last().waitFor();
  }
  expect(edits()).toEqual([{ type: 'editChannel', channelId: PLANTS, title: 'Плющ' }]);

  await choose(tablet, 'Настройки канала');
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
  for (const page of [second, phone]) await page.waitForURL(`${app.server.url}/`);
  for (const page of [second, phone, tablet])
    await page.getByText('Плющ', { exact: true }).waitFor(isGone);
});

test('settings wait for the channel and for a photo, and close only when all is saved', async () => {
  const { faults, world } = app.server;
  for (const type of ['getMyChannels', 'getChannelInfo']) faults.holdAnswers(type);
  const page = await app.openAs(LYOSHA, `/edit-channel/${TRAILS}`);
  await title(page).fill('Тропы');
  expect(await save(page).isDisabled()).toBe(true);
  for (const type of ['getMyChannels', 'getChannelInfo']) faults.releaseAnswers(type);
  await expect.poll(() => description(page).inputValue()).toMatch(/^Куда уехать/);
  expect(await title(page).inputValue()).toBe('Тропы');

  faults.delayUploads(60_000);
  const chooser = page.waitForEvent('filechooser');
  await press(page, 'Изменить фото');
  await (await chooser).setFiles('assets/splash.png');
  await page.locator('[aria-label="Изменить фото"][aria-busy=true]').waitFor();
  expect(await save(page).isDisabled()).toBe(true);
  const earlier = world.channels.get(TRAILS)!.avatar;
  faults.delayUploads(0);
  await expect.poll(() => world.channels.get(TRAILS)!.avatar).not.toBe(earlier);

  faults.holdAnswers('editChannel');
  await press(page, 'Сохранить');
  await description(page).fill('');
  faults.releaseAnswers('editChannel');
  await save(page).and(page.locator(':enabled')).waitFor();
  await press(page, 'Сохранить');
  await page.waitForURL(`${app.server.url}/`);
  expect(world.channels.get(TRAILS)).toMatchObject({ title: 'Тропы', description: '' });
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
  faults.refuseNext('getChannelRoles', ['INTERNAL']);
  const page = await app.openAs(LYOSHA, `/channel-info/${TRAILS}`);
  await button(page, 'Добавить бота').waitFor();
  faults.refuseNext('getChannelRoles', ['INTERNAL']);
  await choose(page, 'Передать владение');
  await page.getByText(/Не удалось передать владение/).waitFor();
  await press(page, 'OK');
  await choose(page, 'Передать владение');
  faults.refuseNext('transferChannelOwnership', ['FORBIDDEN']);
  await press(page, 'Глеб Ясенев');
  await press(page, 'Передать');
  await page.getByText(/Не удалось передать владение/).waitFor();
});
