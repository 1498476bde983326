// How soon the gallery stands there on a slow processor, beside the same small pictures on their own.
import type { Page } from 'playwright-core';

import { slowedDown } from './slowedDown';
import { report } from './table';
import { startApp, type App } from '../browser/browser';
import { button } from '../browser/steps';

const ITEMS = 5000;
const ROUNDS = 4;
/** What the sheet shows at first on this screen. */
const PICTURES = 16;

let app: App;

beforeAll(async () => {
  app = await startApp();
}, 100_000);

afterAll(() => app.close());

/** A chat in which nobody has opened the gallery yet. */
const openChat = async () => {
  const page = await app.openAs(1, '/chat/user/2');
  await page.evaluate((items) => Object.assign(window, { madeUpPhone: { items } }), ITEMS);
  await button(page, 'Вложение').waitFor();
  await page.waitForTimeout(3000);
  return page;
};

/** The milliseconds from a press until the first photos are in sight, loaded and painted. */
const untilPhotos = (page: Page) =>
  page.evaluate(async () => {
    const start = performance.now();
    document.querySelector<HTMLElement>('[aria-label="Вложение"]')!.click();
    for (let shown = 0; shown < 2;) {
      await new Promise(requestAnimationFrame);
      const photos = document.querySelectorAll<HTMLImageElement>('[role=dialog] img');
      shown = Array.from(photos).filter(
        (photo) => photo.complete && photo.getBoundingClientRect().bottom < innerHeight,
      ).length;
    }
    // A timer that is set in a frame goes off once that has been painted.
    await new Promise((resolve) => setTimeout(resolve));
    return performance.now() - start;
  });

const untilBarePictures = (page: Page) =>
  page.evaluate(async (count) => {
    const photos = document.querySelectorAll<HTMLImageElement>('[role=dialog] img');
    const addresses = Array.from(photos, ({ src }) => src).slice(0, count);
    const start = performance.now();
    const box = document.createElement('div');
    box.style.cssText = 'position: fixed; inset: 0; z-index: 9999';
    const pictures = addresses.map((src) =>
      // Another address, or the browser would have it at hand.
      Object.assign(new Image(133, 133), { src: `${src}?bare` }),
    );
    box.append(...pictures);
    document.body.append(box);
    while (!pictures.every(({ complete }) => complete)) await new Promise(requestAnimationFrame);
    await new Promise((resolve) => setTimeout(resolve));
    return performance.now() - start;
  }, PICTURES);

test('the first row of a gallery of 5,000 photos and videos', async () => {
  let [sheet, bare] = [Infinity, Infinity];
  for (let round = 0; round < ROUNDS; round++) {
    const page = await openChat();
    sheet = Math.min(sheet, await slowedDown(page, () => untilPhotos(page)));
    await page.waitForTimeout(1000);
    bare = Math.min(bare, await slowedDown(page, () => untilBarePictures(page)));
    await page.context().close();
  }
  report(`${PICTURES} bare pictures`, bare, 'ms');
  report(`the first row of a gallery of ${ITEMS}`, sheet, 'ms');
  report('the gallery beside the bare pictures', sheet / bare, 'times', 8);
});
