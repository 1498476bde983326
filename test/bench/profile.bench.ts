// The photos of a chat, in a browser on a slow processor: 5,000 of them, and a few.
import type { Page } from 'playwright-core';

import { measureScrolling, scrollPlainTexts } from './scrolling';
import { slowedDown } from './slowedDown';
import { report } from './table';
import { photo } from '../../server/content/media';
import { messageRecord } from '../../server/world/views';
import { startApp, type App } from '../browser/browser';
import { ANYA, ELENA, NIKOLAI } from '../browser/people';

const PHOTOS = 5000;
const FEW = 30;
const SCENES = ['lake-sunset', 'misty-mountains', 'sea-sail', 'sunflowers', 'forest-road'];
const CELL = '[aria-label="Открыть фото"]';

let app: App;

/** Photos of the size that a phone's grid shows, so that the figures tell of the app and not of decoding. */
const fill = ({ world }: App['server'], friend: number, count: number) => {
  const chat = world.openChat(ANYA, { chatId: friend, chatType: 'user' })!;
  // As 5 divides 40, `i % 40` settles the scene too, so there are at most 40 different pictures,
  // however many messages. Thirty messages have one each.
  const photos = Array.from({ length: count }, (_, i) =>
    world.write(chat, {
      from: friend,
      text: '',
      attachments: [photo(`${SCENES[i % SCENES.length]}:${i % 40}`, 240, 240)],
    }),
  );
  // Turned round, so that the last one written comes first in the answer prepared for
  // `getChatMedia`.
  return photos.reverse().map((message) => messageRecord(message, ANYA));
};

beforeAll(async () => {
  app = await startApp();
}, 300_000);

afterAll(() => app.close());

/** From the tap on the tab to its photos, after the profile has been there. */
const openingTime = async (page: Page, friend: number) => {
  await page.goto(`${app.server.url}/user/${friend}`);
  await page.locator(CELL).first().waitFor();
  await page.getByRole('tab', { name: 'Голосовые' }).click();
  // The loop below ends at once if a photo is in the page, so the measure relies on the other tab
  // having taken the photos away; the pause leaves time for that.
  await page.waitForTimeout(500);
  return slowedDown(page, () =>
    page.evaluate(async (cell) => {
      const tab = Array.from(document.querySelectorAll<HTMLElement>('[role=tab]')).find(
        ({ textContent }) => textContent === 'Медиа',
      )!;
      const start = performance.now();
      // Clicked from within the page, so that no time of Playwright's own messages is counted.
      tab.click();
      while (!document.querySelector(cell)) await new Promise(requestAnimationFrame);
      // A callback runs before its frame is drawn, so one more frame lets the photos reach the
      // screen.
      await new Promise(requestAnimationFrame);
      return performance.now() - start;
    }, CELL),
  );
};

test('5,000 photos open as soon as a few, and scroll', async () => {
  fill(app.server, NIKOLAI, FEW);
  const photos = fill(app.server, ELENA, PHOTOS);
  const page = await app.openAs(ANYA, '/', { hasTouch: true });
  const few = await openingTime(page, NIKOLAI);
  // Elena's profile has to come last: the reload further down relies on the page still being
  // there.
  const many = await openingTime(page, ELENA);
  report('a few photos: opened after', few, 'ms');
  report('5,000 photos: opened after', many, 'ms');
  report('5,000 photos: opened, beside a few', many / few, 'times', 2);

  // As after 167 pages.
  app.server.faults.answerNext('getChatMedia', { items: photos, nextCursor: null });
  // The new load asks for the photos again and gets the prepared answer, whose null cursor says
  // that no page follows.
  await page.reload();
  await page.locator(CELL).first().waitFor();
  await page.waitForTimeout(2000);
  const way = { distances: [-4000, 4000, -4000], by: 'finger' } as const;
  const scrolled = await measureScrolling(page, 'photos', {
    ...way,
    row: CELL,
    rowsAt: [500, 800],
  });
  // Counted after the scrolling, so cells that were left behind on the way would show here.
  report('photos in the page', await page.locator(CELL).count(), 'of 5,000', 200);

  const texts = await scrollPlainTexts(app);
  report(
    'photos: frames dropped beyond plain texts',
    100 * (scrolled.dropped - texts.dropped),
    '%',
    5,
  );
}, 300_000);
