// Publishing stories, and who hears of them.
import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { moveFingers } from './fingers';
import { ANYA, LYOSHA, MAXIM } from './people';
import { button, isGone, press, restingPlace } from './steps';

let app: App;

beforeAll(async () => (app = await startApp()));
afterEach(() => app.server.faults.clear());
afterAll(() => app.close());

const published = () =>
  app.server.received
    .filter(({ type }) => type === 'publishStory')
    .map(({ payload }) => payload as Record<string, unknown>);

const openGallery = async (page: Page) => {
  await press(page, 'Новая история');
  await button(page, 'Снять на камеру').waitFor();
};
const pick = async (page: Page, what: 'Фото' | 'Видео') => {
  await button(page, what).first().click();
  await button(page, 'Опубликовать историю').waitFor();
};
const caption = (page: Page) => page.getByRole('textbox', { name: 'Подпись к истории' });
const audience = (page: Page, name: string) => page.getByRole('radio', { name });
const publish = (page: Page) => press(page, 'Опубликовать историю');
const isClosed = (page: Page) => caption(page).waitFor(isGone);

test('a photo and a video reach those who may see them, and the row shows it at once', async () => {
  const page = await app.openAs(MAXIM);
  const other = await app.openAs(ANYA);
  await openGallery(page);
  await pick(page, 'Фото');
  await caption(page).fill(' Нашёл отвёртку ');
  await publish(page);
  await isClosed(page);
  expect(published().at(-1)).toMatchObject({ text: 'Нашёл отвёртку', audience: 'everyone' });

  await press(page, 'Показать истории');
  await button(page, 'Моя история').click();
  await page.getByText('Нашёл отвёртку').waitFor();
  await page.goBack();

  await openGallery(page);
  await pick(page, 'Видео');
  await audience(page, 'Моим контактам').click();
  await publish(page);
  await isClosed(page);
  expect(published().at(-1)).toMatchObject({ media: [{ type: 'video' }], audience: 'contacts' });

  await other.getByRole('tab', { name: 'Настройки' }).click();
  await other.getByRole('tab', { name: /Чаты/ }).click();
  await press(other, 'Показать истории');
  await button(other, 'История: Максим Дроздов').waitFor();
});

test('what is written outlives another pick and a failure, and is fixed while it goes out', async () => {
  const { faults } = app.server;
  const page = await app.openAs(LYOSHA);
  await openGallery(page);
  await pick(page, 'Фото');
  await caption(page).fill('Скидка 50%25 & #чай');
  await audience(page, 'Моим контактам').click();
  await press(page, 'Выбрать другое');
  await pick(page, 'Видео');
  expect(await caption(page).inputValue()).toBe('Скидка 50%25 & #чай');
  expect(await audience(page, 'Моим контактам').isChecked()).toBe(true);

  const before = published().length;
  faults.refuseNext('publishStory', ['BAD_PARAMS']);
  await publish(page);
  await page.getByText('Сервер не принял фото или видео. Попробуйте выбрать другое.').waitFor();
  await press(page, 'OK');

  faults.holdAnswers('publishStory');
  await publish(page);
  await expect.poll(() => published().length).toBe(before + 2);
  expect(await caption(page).isEditable()).toBe(false);
  for (const fixed of [audience(page, 'Всем'), button(page, 'Выбрать другое')]) {
    expect(await fixed.isDisabled()).toBe(true);
  }
  // Who has gone on meanwhile stays where they are.
  await page.goBack();
  await openGallery(page);
  faults.releaseAnswers('publishStory');
  await page.waitForTimeout(300);
  await button(page, 'Снять на камеру').waitFor();
});

test('the row comes when the chats are pulled down, and makes way when they are scrolled', async () => {
  const viewport = { width: 412, height: 600 };
  const page = await app.openAs(ANYA, '/', { hasTouch: true, viewport });
  const own = button(page, 'Моя история');
  const stack = button(page, 'Показать истории');
  const chat = page.getByText('Плющик: команда');
  await stack.waitFor();
  await moveFingers(page, [{ from: [200, 250], to: [200, 500] }]);
  await own.waitFor();
  await stack.waitFor(isGone);

  const place = await restingPlace(chat);
  await page.mouse.move(200, 400);
  await page.mouse.wheel(0, 200);
  await own.waitFor(isGone);
  expect(await restingPlace(chat), 'goes as far as it is scrolled').toBe(place - 200);
  await stack.waitFor();
  await page.mouse.wheel(0, -200);
  await own.waitFor();
  expect(await restingPlace(chat)).toBe(place);
});
