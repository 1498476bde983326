/*
 * Follows photos from the gallery into a chat by two ways: picked in the sheet and sent as an
 * album, or looked at in a preview and sent from there or from the message field. The caption and
 * the draft of the message are one text passed between these places, and most tests check who
 * holds it at which moment. What really went out is read with `sent` from the requests the server
 * received. That list and the faults are emptied after each test, so each one counts from zero.
 */
import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { ANYA, MAXIM } from './people';
import { button, choose, isGone, longPress, message, press } from './steps';

const CHAT = `/chat/user/${MAXIM}`;

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());
afterEach(() => {
  app.server.faults.clear();
  // Emptied in place, so that it stays the same array for whoever holds it.
  app.server.received.length = 0;
});

/** From the list, so that one can go back. */
const openChat = async (page: Page) => {
  await page.getByText('Максим Дроздов', { exact: true }).first().click();
  await field(page).waitFor();
};

const field = (page: Page) => page.getByRole('textbox', { name: 'Сообщение' });
const text = (page: Page) => field(page).inputValue();
/**
 * The sheet may lie open below a preview, each with a caption; the last one belongs to what is on
 * top.
 */
const caption = (page: Page) => page.getByRole('textbox', { name: 'Подпись' }).last();
const sheet = (page: Page) => page.getByRole('dialog', { name: 'Вложение' });
const preview = (page: Page) => page.getByRole('dialog', { name: 'Просмотр' });

const openSheet = async (page: Page) => {
  await press(page, 'Вложение');
  // The dialog can be there before its tiles, so the first checkbox is awaited.
  await sheet(page).getByRole('checkbox').first().waitFor();
};

/**
 * One after another, because the order of the clicks is the order of the album.
 */
const pick = async (page: Page, ...photos: number[]) => {
  for (const photo of photos) await sheet(page).getByRole('checkbox').nth(photo).click();
};

/** A closer look at a photo of the gallery. */
const look = async (page: Page, photo = 0) => {
  await openSheet(page);
  // Without `exact` any name that contains this word would match.
  await sheet(page).getByRole('button', { name: 'Фото', exact: true }).nth(photo).click();
  await preview(page).waitFor();
};

/**
 * Back to the list and into the chat again. It is the app that goes there, as it does from a banner: the browser's
 * own button would cancel the preview.
 */
const leavePreview = async (page: Page) => {
  await page.evaluate(() => window.history.go(-1));
  await preview(page).waitFor(isGone);
  await openChat(page);
  // The photo has come along into the message field, where it can be removed.
  await button(page, 'Убрать').waitFor();
};

interface Sent {
  text: string;
  media?: object[];
  entities?: object[];
}

/**
 * Some requests wrap the message in a `message` field, others are the message themselves; both
 * come out in the same shape, oldest first.
 */
const sent = (type = 'message') =>
  app.server.received
    .filter((request) => request.type === type)
    .map(({ payload }) => payload as Sent & { message: Sent })
    .map((payload) => payload.message ?? payload);

test('an album goes out once, with its caption, before what is written after it', async () => {
  const [anya, maxim] = await Promise.all([
    app.openAs(ANYA, CHAT),
    app.openAs(MAXIM, '/chat/user/1'),
  ]);
  await field(anya).fill('Мы');
  await openSheet(anya);
  await pick(anya, 2, 0, 1);
  expect(await caption(anya).inputValue()).toBe('Мы');
  // The caret goes behind what the caption took over from the message field, so the typing adds to
  // it.
  await caption(anya).press('End');
  await anya.keyboard.type(' **на море**');

  // Keeps the album waiting, so that the text written after it has every chance to overtake it.
  app.server.faults.delayUploads(600_000);
  await anya.keyboard.press('Enter');
  // The second Enter mustn't send the album twice; `more` below would hold the surplus.
  await anya.keyboard.press('Enter');
  await sheet(anya).waitFor(isGone);
  expect(await text(anya)).toBe('');
  await field(anya).fill('Завтра домой');
  await anya.keyboard.press('Enter');
  await message(anya, 'Завтра домой').waitFor();
  app.server.faults.delayUploads(0);

  await message(maxim, 'Завтра домой').waitFor();
  await button(maxim, 'Открыть фотографию 3 из 3').waitFor();
  const [album, after, ...more] = sent();
  // The asterisks are gone from the text and became an entity: "Мы" and the space take places 0 to
  // 2, so the bold part starts at 3.
  expect(album).toMatchObject({ text: 'Мы на море', entities: [{ type: 'bold', offset: 3 }] });
  expect(album.media).toHaveLength(3);
  expect([after.text, after.media, more]).toEqual(['Завтра домой', undefined, []]);
});

test('a preview that is cancelled leaves its caption, one that is left its photo, too', async () => {
  const page = await app.openAs(ANYA, '/');
  await openChat(page);
  await look(page);
  await caption(page).fill('Какой закат');
  await press(page, 'Отмена');
  await preview(page).waitFor(isGone);
  await page.keyboard.press('Escape');
  await sheet(page).waitFor(isGone);
  expect(await text(page)).toBe('Какой закат');
  // Cancelling gave up the photo and kept only the words.
  expect(await button(page, 'Убрать').count()).toBe(0);

  // The caption already holds the words of the cancelled preview, and the "!" is added to them.
  await look(page, 1);
  await caption(page).press('End');
  await page.keyboard.type('!');
  await leavePreview(page);
  expect(await text(page)).toBe('Какой закат!');
  await press(page, 'Отправить');
  await expect.poll(sent).toMatchObject([{ text: 'Какой закат!', media: [{ type: 'image' }] }]);
  await button(page, 'Убрать').waitFor(isGone);
});

test('a cancelled preview leads back to where the photo was found', async () => {
  const page = await app.openAs(ANYA, CHAT);
  await openSheet(page);
  // The wheel turns what lies under the mouse, so it has to be over the tiles.
  await sheet(page).getByRole('checkbox').first().hover();
  // Which element scrolls isn't fixed here: the largest scrollTop of all elements in the sheet is
  // taken for the place.
  const place = () =>
    sheet(page)
      .last()
      .evaluate((window) =>
        Math.max(...Array.from(window.querySelectorAll('*'), ({ scrollTop }) => scrollTop)),
      );
  await page.mouse.wheel(0, 700);
  await expect.poll(place).toBeGreaterThanOrEqual(700);
  const left = await place();
  // A click by coordinates takes the tile that happens to be there. Clicking a locator could
  // scroll it into view and change the very place that is measured.
  await page.mouse.click(200, 500);
  await preview(page).waitFor();
  await press(page, 'Отмена');
  await preview(page).waitFor(isGone);
  expect(await place()).toBe(left);
});

test('what goes out is the caption that is seen, whatever another device has done to the draft', async () => {
  // Two devices of one user, who share the draft of this chat.
  const [phone, tablet] = await Promise.all([app.openAs(ANYA, CHAT), app.openAs(ANYA, CHAT)]);
  await look(phone);
  await caption(phone).fill('Закат');
  await expect.poll(() => text(tablet)).toBe('Закат');
  await field(tablet).fill('Рассвет');
  // The field below the preview follows the other device, while the caption above it must keep
  // what was typed here.
  await expect.poll(() => text(phone)).toBe('Рассвет');
  await press(phone, 'Отправить');
  await expect.poll(sent).toMatchObject([{ text: 'Закат', media: [{}] }]);
});

test('a photo for later waits for its answer, and nothing else takes it', async () => {
  const page = await app.openAs(ANYA, '/');
  // leavePreview goes one step back and expects the list there, so the chat has to be opened from
  // it.
  await openChat(page);
  await look(page);
  await caption(page).fill('Вечером');
  await leavePreview(page);
  await page.getByText(/^\d+%$/).waitFor(isGone);
  await longPress(button(page, 'Отправить'), button(page, 'Отправить позже'));
  await press(page, 'Отправить позже');
  // The scheduled message stays without an answer while the next one is written, which is when its
  // photo could be taken along by mistake.
  app.server.faults.holdAnswers('message');
  await press(page, /^Отправить · /);
  await button(page, 'Убрать').waitFor(isGone);
  await field(page).fill('Сейчас');
  await page.keyboard.press('Enter');
  // Both have reached the server before the answers are released.
  await expect.poll(sent).toHaveLength(2);
  app.server.faults.releaseAnswers('message');
  expect(sent()).toMatchObject([{ text: 'Вечером', media: [{}] }, { text: 'Сейчас' }]);
  // toMatchObject overlooks extra fields, so the missing photo needs a check of its own.
  expect(sent()[1].media).toBeUndefined();
});

test('a photo that failed holds the message back until it is tried again', async () => {
  const page = await app.openAs(ANYA, CHAT);
  // Set before the preview opens, as the photo is uploaded while it is being looked at.
  app.server.faults.refuseNextPhoto();
  await look(page);
  await preview(page).getByText('Не удалось загрузить').waitFor();
  await caption(page).fill('Со второго раза');
  await page.keyboard.press('Enter');
  // Enter had no effect: the preview is still there with its button disabled.
  expect(await button(page, 'Отправить').last().isDisabled()).toBe(true);
  await press(page, 'Повторить загрузку');
  await preview(page).getByText('Не удалось загрузить').waitFor(isGone);
  // As some do: the others mustn't reach what lies below the preview.
  await button(page, 'Отправить').last().click({ clickCount: 3 });
  await expect.poll(sent).toMatchObject([{ text: 'Со второго раза', media: [{}] }]);
  await preview(page).waitFor(isGone);
  // This hint would appear if one of the three clicks had landed on the button for voice messages.
  expect(await page.getByText(/удерживайте для записи/i).count()).toBe(0);
});

test('an edited message gets new photos and a new text', async () => {
  const [anya, maxim] = await Promise.all([
    app.openAs(ANYA, CHAT),
    app.openAs(MAXIM, '/chat/user/1'),
  ]);
  await openSheet(anya);
  await pick(anya, 0);
  await caption(anya).fill('Одно фото');
  await press(anya, 'Отправить');
  await message(maxim, 'Одно фото').waitFor();

  // An unsent draft, which editing must put aside and give back at the end.
  await field(anya).fill('черновик');
  await choose(anya, 'Одно фото', 'Редактировать');
  await openSheet(anya);
  // A tap picks it: there is no closer look here.
  await sheet(anya).getByRole('button', { name: 'Фото', exact: true }).nth(1).click();
  await pick(anya, 2);
  await caption(anya).fill('Уже два');
  await press(anya, 'Отправить');
  await sheet(anya).waitFor(isGone);
  // In an edit the sheet's button only hands the photos and the text to the message field; the
  // request goes out with "Сохранить".
  expect(sent('messageEdit')).toEqual([]);
  await press(anya, 'Сохранить');

  await message(maxim, 'Уже два').waitFor();
  // Two in all: the new picks took the place of the first photo and weren't added to it.
  await button(maxim, 'Открыть фотографию 2 из 2').waitFor();
  expect(await text(anya)).toBe('черновик');
  await button(anya, 'Убрать').first().waitFor(isGone);
});
