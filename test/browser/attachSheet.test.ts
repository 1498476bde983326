/*
 * Opens the sheet for attachments over a made-up phone whose access, items and reading hooks live
 * on the page's window, and checks what the gallery then shows, picks and sends. Tests change the
 * phone with setPhone, then press something or send a visibilitychange to make the app look again.
 * What is picked is read from the labels of the checkboxes, what was sent from the server's record
 * of requests.
 */
import type { Page } from 'playwright-core';

import type { MadeUpPhone } from '@/platform/gallery/madeUpPhone';

import { startApp, type App } from './browser';
import { ANYA } from './people';
import { button, isGone, longPress, press } from './steps';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

/**
 * Merges into what was set before, so a test names only what changes. The changes are copied into
 * the page, which functions can't survive: a beforeRead has to be written inside the page, but
 * undefined gets across and takes it away again.
 */
const setPhone = (page: Page, phone: Partial<MadeUpPhone>) =>
  page.evaluate((changes) => {
    const place = window as { madeUpPhone?: Partial<MadeUpPhone> };
    place.madeUpPhone = { ...place.madeUpPhone, ...changes };
  }, phone);

/**
 * The phone is set before the press, so that the sheet finds it that way from the start.
 */
const openSheet = async (phone: Partial<MadeUpPhone> = {}) => {
  const page = await app.openAs(ANYA, '/chat/user/2');
  await setPhone(page, phone);
  await press(page, 'Вложение');
  return page;
};

/** The message below has a button of this name, too. */
const send = (page: Page) =>
  page.getByRole('dialog', { name: 'Вложение' }).getByRole('button', { name: 'Отправить' }).click();

const photos = (page: Page) => button(page, 'Фото');
const rings = (page: Page) => page.getByRole('checkbox');
/**
 * The button that opens the menu bears the name of the album shown now, so `from` must be the
 * current one.
 */
const chooseAlbum = async (page: Page, from: string, to: string) => {
  await press(page, from);
  await page.getByRole('menuitem', { name: to }).click();
};

/** The places of the picked tiles, in the order of their numbers. */
const picked = async (page: Page) => {
  // evaluateAll doesn't wait for anything: with no tiles on the page the result is an empty list.
  const labels = await rings(page).evaluateAll((all) => all.map((ring) => ring.ariaLabel!));
  const places: number[] = [];
  labels.forEach((label, place) => {
    const number = /^Выбрано, (\d+)$/.exec(label)?.[1];
    // Numbers start at 1, places at 0. With "Выбрано, 2" on tile 1, "Выбрано, 1" on tile 3 and
    // "Выбрано, 3" on tile 5 the result is [3, 1, 5].
    if (number) places[Number(number) - 1] = place;
  });
  return places;
};

/** What the first tile shows. */
const firstPhoto = (page: Page) => photos(page).first().locator('img').getAttribute('src');

test('photos are numbered as they are picked, and the caption goes back into the message', async () => {
  const page = await openSheet();
  await longPress(photos(page).nth(3), page.getByRole('checkbox', { name: 'Выбрано, 1' }));
  // Once one is picked, a plain tap on a photo picks as well.
  await photos(page).nth(1).click();
  await rings(page).nth(5).click();
  expect(await picked(page)).toEqual([3, 1, 5]);
  // A second tap takes photo 3 out, and the others move up: 1 becomes the first, 5 the second.
  await photos(page).nth(3).click();
  expect(await picked(page)).toEqual([1, 5]);

  // The two picked photos have other places in this album, 0 and 2, but keep their order.
  await chooseAlbum(page, 'Недавние', 'Дом');
  // What this album shows, too, stays picked.
  await expect.poll(() => picked(page)).toEqual([0, 2]);

  await page.getByRole('textbox', { name: 'Подпись' }).fill('Кот и торт');
  await page.keyboard.press('Escape');
  await rings(page).first().waitFor(isGone);
  const text = page.getByRole('textbox', { name: 'Сообщение' });
  await expect.poll(() => text.inputValue()).toBe('Кот и торт');

  // The sheet starts anew: back at the first album and with nothing picked.
  await press(page, 'Вложение');
  await button(page, 'Недавние').waitFor();
  expect(await picked(page)).toEqual([]);
});

test('the gallery is there as soon as it may be read', async () => {
  const page = await openSheet({ access: 'refused' });
  await page.getByText('Доступ отключён — включите его в настройках приложения.').waitFor();
  await button(page, 'Открыть настройки').waitFor();
  expect(await button(page, 'Недавние').isDisabled()).toBe(true);

  // The user returns from the settings.
  await setPhone(page, { access: 'askable' });
  // Nothing in the page tells the app about the changed access; this event stands in for the
  // return to it.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await press(page, 'Продолжить');
  await photos(page).first().waitFor();
  await chooseAlbum(page, 'Недавние', 'Дом');
});

// Both ways to the gallery, from a chat and from a new story, must treat limited access alike.
test.each([
  ['/chat/user/2', 'Вложение'],
  ['/', 'Новая история'],
])('at %s whoever shows the app only some photos can add others', async (path, opener) => {
  const page = await app.openAs(ANYA, path);
  await setPhone(page, { access: 'limited', items: 2 });
  await press(page, opener);
  const hint = page.getByText('Доступны не все фото и видео');
  await hint.waitFor();
  await expect.poll(() => photos(page).count()).toBe(2);

  // The two new items exist before the press, as if the user had just allowed them; the hint stays
  // because access is still limited.
  await setPhone(page, { items: 4 });
  await press(page, 'Продолжить');
  await expect.poll(() => photos(page).count()).toBe(4);
  await hint.waitFor();

  // The user returns from the settings.
  await setPhone(page, { access: 'granted', items: 6 });
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect.poll(() => photos(page).count()).toBe(6);
  await hint.waitFor(isGone);
});

test('a late album gives way to the next one, and what fails can be tried again', async () => {
  const page = await openSheet({ items: 5000 });
  await expect.poll(() => firstPhoto(page)).toContain('lake-sunset');
  await page.evaluate(() => {
    const place = window as unknown as { madeUpPhone: MadeUpPhone; release: () => void };
    // Reading the album "work" hangs until release is called, and reading any file fails;
    // undefined lets everything else through.
    place.madeUpPhone.beforeRead = (what, which) => {
      if (which === 'work') return new Promise<void>((resolve) => (place.release = resolve));
      if (what === 'file') throw new Error('Gone');
      return undefined;
    };
  });
  await chooseAlbum(page, 'Недавние', 'Работа');
  // The album asked for hasn't come, so the tiles of the old one are still there.
  expect(await firstPhoto(page)).toContain('lake-sunset');
  await chooseAlbum(page, 'Работа', 'Дом');
  await expect.poll(() => firstPhoto(page)).toContain('cat-on-sill');
  // The late answer arrives when another album is already shown. The check of the first photo
  // further down would notice if it had taken over.
  await page.evaluate(() => (window as unknown as { release: () => void }).release());

  const failed = page.getByText('Не удалось прикрепить медиа');
  await photos(page).first().click();
  await failed.waitFor();
  // Picking needs no file, so it works and clears the message; sending reads the file and fails
  // again.
  await rings(page).first().click();
  await failed.waitFor(isGone);
  await send(page);
  await failed.waitFor();
  expect(await firstPhoto(page)).toContain('cat-on-sill');
  // With the hook gone the same pick can be sent, without choosing it anew.
  await setPhone(page, { beforeRead: undefined });
  await send(page);
  await rings(page).first().waitFor(isGone);
});

test('files of the computer lie in the gallery until a logout, and can be sent', async () => {
  const page = await openSheet();
  // Waited for before the press that causes it, or the event could be missed. It is awaited only
  // afterwards, as it can't come earlier.
  const chooser = page.waitForEvent('filechooser');
  await chooseAlbum(page, 'Недавние', 'С компьютера…');
  await (await chooser).setFiles(['README.md', 'assets/icon.png', 'server/clips/snow.mp4']);
  await button(page, 'Видео').locator('img[src^=blob]').waitFor();
  // The later tile first, so that the order of picking differs from the order in the gallery: the
  // video must go out before the image.
  await rings(page).nth(2).click();
  await rings(page).nth(1).click();
  await chooseAlbum(page, 'С компьютера…', 'Недавние');
  await photos(page).nth(4).waitFor();
  expect(await picked(page)).toEqual([2, 1]);

  await send(page);
  const sentMedia = () => {
    // Until a message has been received there is no payload and the result is undefined, which
    // keeps the poll going.
    const sent = app.server.received.findLast(({ type }) => type === 'message');
    const { message } = (sent?.payload ?? {}) as { message?: { media?: { type: string }[] } };
    return message?.media?.map(({ type }) => type);
  };
  await expect.poll(sentMedia).toEqual(['video', 'image']);

  await press(page, 'Назад');
  await page.getByRole('tab', { name: 'Настройки' }).click();
  await press(page, 'Выйти');
  await page.getByPlaceholder('+7 900 123-45-67').pressSequentially('+70000000002');
  await press(page, 'Получить код');
  // The keyboard types into whatever has the focus, so the field must have it first.
  await page.locator('[aria-label="Код подтверждения"]:focus').waitFor();
  await page.keyboard.type('1111');
  await page.getByText('Аня Верескова', { exact: true }).first().click();
  await press(page, 'Вложение');
  // The same user is back, but the gallery starts with the phone's own photo again.
  await expect.poll(() => firstPhoto(page)).toContain('lake-sunset');
});

test('the camera of a closed sheet is forgotten', async () => {
  const page = await app.openAs(ANYA, '/chat/user/2', { permissions: ['camera'] });
  await press(page, 'Вложение');
  // A currentTime of 0 counts as false, so this waits until the camera's picture is really
  // running.
  await page.waitForFunction(() => document.querySelector('video')?.currentTime);
  // The handle holds only the weak reference. A handle to the video itself would keep it alive and
  // the test could never pass.
  const picture = await page.evaluateHandle(() => new WeakRef(document.querySelector('video')!));
  await page.keyboard.press('Escape');
  const isKept = async () => {
    // Asked for at each poll, since the last reference may go only after an earlier collection.
    await page.requestGC();
    return picture.evaluate((kept) => kept.deref() !== undefined);
  };
  await expect.poll(isKept).toBe(false);
});
