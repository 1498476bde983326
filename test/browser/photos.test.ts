/*
 * Follows photos in a chat from sending to viewing: the press and tap on an album, the scrolling
 * when a tall one arrives, and the repair of an album whose uploads partly failed. Incoming albums
 * are spoken straight into the server, while outgoing ones are picked in the page. Several tests
 * hold something back on purpose, a picture or an upload, to look at the state in between. The
 * faults are cleared after each test, since all of them share one server.
 */
import type { Locator } from 'playwright-core';

import { startApp, type App } from './browser';
import { ANYA, ELENA, MAXIM } from './people';
import { button, isGone, press } from './steps';
import { photoAddress } from '../../server/media';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());
afterEach(() => app.server.faults.clear());

/**
 * The size goes both into the picture's address and into the message, so the app can know the
 * proportions before the picture has loaded.
 */
const photo = (name: string, width = 400, height = 300) =>
  ({ type: 'image', url: photoAddress({ name, width, height }), width, height }) as const;

const sendAlbum = (...names: string[]) =>
  app.server.say(
    MAXIM,
    { chatId: ANYA, chatType: 'user' },
    { text: '', attachments: names.map((name) => photo(name)) },
  );

test('a long press on a photo opens the menu, a tap the photo; its row keeps its height', async () => {
  const page = await app.openAs(ANYA, `/chat/user/${MAXIM}`);
  let release = () => {};
  // One promise holds back all photo requests at once. The route is set before the album is sent,
  // so none of its pictures can slip through early.
  const held = new Promise<void>((resolve) => (release = resolve));
  await page.route(/media\/photo/, async (route) => {
    await held;
    await route.continue();
  });
  const { id } = sendAlbum('tent', 'cake', 'lake-sunset');
  const row = page.locator(`#zl-msg-${id}`);
  const cell = button(page, 'Открыть фотографию 3 из 3');
  await cell.waitFor();
  // Measured while the pictures are still held. After the release a natural width of 400 proves
  // that the picture has loaded, and the row has to be exactly as high as before.
  const height = (await row.boundingBox())!.height;
  release();
  await expect
    .poll(() => cell.locator('img').evaluate((img: HTMLImageElement) => img.naturalWidth))
    .toBe(400);
  expect((await row.boundingBox())!.height).toBe(height);

  await cell.hover();
  await page.mouse.down();
  await page.locator('#zl-focus-menu').waitFor({ state: 'attached' });
  // The finger is lifted only after the menu has come. That release must not count as a tap, so no
  // viewer may be there.
  await page.mouse.up();
  const viewer = page.getByRole('dialog', { name: 'Фото и видео' });
  expect(await viewer.count()).toBe(0);
  // A click goes to the middle of its element by default. This one is aimed at a point near the
  // lower left instead.
  await button(page, 'Закрыть').click({ position: { x: 20, y: 880 } });
  await page.locator('#zl-focus-menu').waitFor(isGone);

  // Its neighbour: for a moment the cell takes a tap for the end of the long press.
  await button(page, 'Открыть фотографию 2 из 3').click();
  await viewer.getByText('2 из 3').waitFor();
  // Some press twice, and the chat's header lies below.
  await button(page, 'Закрыть').last().dblclick();
  await viewer.waitFor(isGone);
  // The second press may land on what the closed viewer uncovers. The address shows that it hasn't
  // led away from the chat.
  expect(page.url()).toContain('/chat/');
});

test('an album higher than half the screen takes the reader along, and no button offers the way for a moment', async () => {
  const page = await app.openAs(ANYA, `/chat/user/${MAXIM}`);
  await button(page, 'Вложение').waitFor();
  // Polling from the test could miss a button that is there for an instant, so an observer inside
  // the page watches for changes and leaves a mark that nothing takes away. It has to be in place
  // before the album is sent.
  await page.evaluate(() => {
    const look = () => {
      const isOffered = !!document.querySelector('[aria-label="К последнему сообщению"]');
      if (isOffered) Object.assign(window, { wasOffered: true });
    };
    new MutationObserver(look).observe(document.body, { childList: true, subtree: true });
  });
  const row = page.locator(`#zl-msg-${sendAlbum('tent', 'cake').id}`);
  const field = page.getByRole('textbox', { name: 'Сообщение' });
  const bottom = async (of: Locator) => {
    // Without a box the result is NaN, and no comparison with NaN is true, so the poll goes on
    // until the row is drawn.
    const { y, height } = (await of.boundingBox()) ?? { y: NaN, height: 0 };
    return y + height;
  };
  await expect.poll(() => bottom(row)).toBeLessThan(await bottom(field));
  // This secures the premise of the test: a lower album would not put the scrolling to the proof.
  expect((await row.boundingBox())!.height).toBeGreaterThan(400);
  expect(await page.evaluate(() => 'wasOffered' in window)).toBe(false);
});

test('photos that failed are sent again or left out, and the album goes out without a gap', async () => {
  const { faults } = app.server;
  const anya = await app.openAs(ANYA, `/chat/user/${ELENA}`);
  const elena = await app.openAs(ELENA, `/chat/user/${ANYA}`);
  faults.delayUploads(60_000);
  // Each call refuses one photo, so two of the four will fail.
  faults.refuseNextPhoto();
  faults.refuseNextPhoto();
  await press(anya, 'Вложение');
  const free = anya.getByRole('checkbox', { name: 'Выбрать' });
  for (let i = 1; i <= 4; i++) {
    // The locator is looked up anew each time and matches only boxes not yet ticked. The first
    // stays free, so the second free one is in turn the second, third, fourth and fifth box.
    // Waiting for its number keeps the next round from hitting the same box again.
    await free.nth(1).click();
    await anya.getByRole('checkbox', { name: `Выбрано, ${i}` }).waitFor();
  }
  await press(anya, 'Отправить');
  await expect.poll(() => button(anya, 'Отменить загрузку').count()).toBe(4);

  // A handle stays bound to this very element, whereas a locator would find a redrawn one just as
  // well.
  const kept = (await anya.locator('img[src^="blob:"]').first().elementHandle())!;

  faults.delayUploads(0);
  const left = button(anya, 'Повторить загрузку');
  await expect.poll(() => left.count()).toBe(2);
  // One of the two failed photos is dropped and the other sent again, so of four photos three
  // arrive, numbered without a hole.
  await press(anya, 'Убрать не загруженное');
  await expect.poll(() => left.count()).toBe(1);
  await left.click();
  await button(elena, 'Открыть фотографию 3 из 3').waitFor();
  await left.waitFor(isGone);
  // It would flicker if it were drawn anew.
  expect(await kept.evaluate((picture) => picture.isConnected)).toBe(true);
});
