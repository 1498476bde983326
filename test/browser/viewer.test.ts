/*
 * Drives the photo viewer in one page that all the tests share, opened with three photos. A test
 * opens the viewer by a photo's number, makes its gestures or presses buttons, and ends by waiting
 * until the dialog is gone, because the next test starts from the same page. Results are read from
 * the page itself: the counter, the width of the photo in the middle, the download and the
 * clipboard.
 */
import { readFileSync } from 'node:fs';

import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { moveFingers } from './fingers';
import { isGone, press, restingPlace } from './steps';

let app: App;
let page: Page;

const PHOTOS = ['lake-sunset-600x450', 'misty-mountains-450x600', 'sea-sail-600x450'];
const ITEMS = PHOTOS.map((name) => ({ type: 'image', url: `/media/photo/${name}.png` }));

beforeAll(async () => {
  app = await startApp();
  // Touch is needed for the taps, and the clipboard permissions for the last test, which reads
  // back what was copied.
  page = await app.open(`/dev/viewer?items=${JSON.stringify(ITEMS)}`, {
    hasTouch: true,
    acceptDownloads: true,
    permissions: ['clipboard-read', 'clipboard-write'],
  });
});
afterAll(() => app.close());

const open = async (number: number) => {
  await page.getByLabel(`Открыть ${number}`, { exact: true }).click();
  await page.getByLabel('Закрыть').waitFor();
};
const isClosed = () => page.getByRole('dialog').waitFor(isGone);
/**
 * The total is written out, so it has to change with the length of PHOTOS.
 */
const isOn = (number: number) => page.getByText(`${number} из 3`, { exact: true }).waitFor();

/** Of the photo in the middle of the screen. */
const photoWidth = () =>
  page.evaluate(() => {
    const photos = Array.from(document.querySelectorAll('[role=dialog] img'));
    // These boxes include scaling and scrolling, so an enlarged photo measures wider and one on
    // another page lies off the middle.
    const places = photos.map((photo) => photo.getBoundingClientRect());
    const middle = innerWidth / 2;
    return places.find(({ left, right }) => left < middle && right > middle)!.width;
  });

test('a finger turns the pages, arrow keys too', async () => {
  await open(1);
  await moveFingers(page, [{ from: [350, 400], to: [60, 410] }]);
  await isOn(2);
  await page.keyboard.press('ArrowRight');
  await isOn(3);
  await page.keyboard.press('Escape');
  await isClosed();
});

test('a page is turned to before it is drawn: a slow device gets to that later', async () => {
  await open(1);
  await page.evaluate(() => {
    const parts = Array.from(document.querySelectorAll('[role=dialog] div'));
    // The pager is known by being exactly three screens wide, one for each photo.
    const pager = parts.find(({ scrollWidth }) => scrollWidth === 3 * innerWidth)!;
    // The left edge of the third page, reached in one jump.
    pager.scrollLeft = 2 * innerWidth;
  });
  await isOn(3);
  await page.keyboard.press('Escape');
  await isClosed();
});

// The gap between the fingers grows from 50 to 270 when both move, and from 110 to 230 when one
// does.
test.each([
  ['both', [180, 450], [80, 450]],
  ['one', [120, 450], [120, 450]],
] as const)(
  'two fingers enlarge a photo, %s of them moving; it keeps its page',
  async (_, from, to) => {
    await open(2);
    await isOn(2);
    const width = await photoWidth();
    const save = page.getByLabel('Сохранить', { exact: true });
    await moveFingers(page, [
      { from, to },
      { from: [230, 450], to: [350, 450] },
    ]);
    await save.waitFor(isGone);
    expect(await photoWidth()).toBeGreaterThan(width * 1.2);

    await moveFingers(page, [{ from: [300, 400], to: [100, 400] }]);
    await isOn(2);

    // Both taps are sent without waiting in between, so that they count as a double tap.
    await Promise.all([1, 2].map(() => page.touchscreen.tap(200, 400)));
    await save.waitFor();
    await expect.poll(photoWidth).toBe(width);
    await page.keyboard.press('Escape');
    await isClosed();
  },
);

test('a photo that is dragged a little comes back, and one that is dragged far closes the viewer', async () => {
  await open(2);
  const photo = page.getByRole('dialog').locator('img').first();
  const place = await restingPlace(photo);
  // 60 pixels down must bring the photo back to the same place; the 400 below must close the
  // viewer.
  await moveFingers(page, [{ from: [200, 300], to: [200, 360] }], 40);
  expect(await restingPlace(photo)).toBe(place);
  await moveFingers(page, [{ from: [200, 300], to: [210, 700] }]);
  await isClosed();
});

test('a photo is saved and copied', async () => {
  await open(1);
  // Listening starts before the press, or a quick download could be missed.
  const download = page.waitForEvent('download');
  await press(page, 'Сохранить');
  const file = readFileSync(await (await download).path());
  expect(file.subarray(0, 3)).toEqual(Buffer.from([0xff, 0xd8, 0xff]));
  await page.getByText('Сохранено в галерею').waitFor();

  await press(page, 'Копировать');
  await page.getByText('Изображение скопировано').waitFor();
  const kinds = await page.evaluate(async () => (await navigator.clipboard.read())[0].types);
  expect(kinds).toEqual(['image/png']);

  await press(page, 'Поделиться');
  await page.getByText('Недоступно').waitFor();
  await press(page, 'Закрыть');
  await isClosed();
});
