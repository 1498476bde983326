/*
 * Checks that a long list, with its newest row 10 000 at the bottom, holds still under its reader
 * while rows come, go and grow or the window changes its height. The tests share one page, which
 * is reloaded before each of them and waited for until row 10 000 is there. They press the page's
 * own buttons to change the list, and compare what its status line tells with boxes measured on
 * the screen. A jump goes on after the press that began it, so the tests let a row come to rest or
 * poll for its place.
 */
import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { restingPlace } from './steps';

let app: App;
let page: Page;

beforeAll(async () => {
  app = await startApp();
  page = await app.open('/dev/invertedList');
});
afterAll(() => app.close());
beforeEach(async () => {
  await page.reload();
  await row(10_000).waitFor();
});

const row = (number: number) => page.getByRole('listitem', { name: String(number), exact: true });
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
const state = () => page.getByRole('status').textContent();
/**
 * parseInt stops at the first character that is no digit, so the offset has to open the status
 * text.
 */
const offset = async () => parseInt((await state())!, 10);

const boxOf = async (number: number) => (await row(number).boundingBox())!;
/**
 * Returns as soon as the button is clicked, when the list may still be moving. The default way
 * jumps at once, 'Найти' glides.
 */
const find = async (number: number, way = 'Найти сразу') => {
  await page.getByRole('textbox').fill(String(number));
  await press(way);
};

/** Scrolls from the newest row by hand. */
const scroll = async (distance: number) => {
  // The wheel turns what lies under the mouse, so that goes over the list first. For a distance of
  // 3000 the wheel turns by -3000, upwards, and the offset must become 3000: this works only from
  // offset 0.
  await page.mouse.move(200, 600);
  await page.mouse.wheel(0, -distance);
  await expect.poll(offset).toBe(distance);
};

/** The rows that can be seen whole, the newest first. */
const seen = () =>
  page.evaluate(() => {
    const top = document.querySelector('[role=status]')!.getBoundingClientRect().bottom;
    return Array.from(document.querySelectorAll('[role=listitem]'))
      .filter((row) => {
        // One pixel of leeway at both edges, for boxes that end on a fraction.
        const box = row.getBoundingClientRect();
        return box.top >= top - 1 && box.bottom <= innerHeight + 1;
      })
      .map((row) => Number(row.getAttribute('aria-label')));
  });

/** How far the row strays from its place in any frame while something happens. */
const strayOf = async (number: number, happen: () => Promise<unknown>) => {
  // The watch starts before anything happens and keeps the largest distance, so a row that jumps
  // away and is back by the end still counts. It follows this very element: another one drawn for
  // the same number doesn't replace it.
  await row(number).evaluate((element) => {
    const start = element.getBoundingClientRect().bottom;
    const watch = { stray: 0 };
    // A second call puts a new object here. The loop of the first runs on until the page is
    // reloaded, but writes to its own object.
    Object.assign(window, { watch });
    const look = () => {
      // A row that is gone strays as far as one can.
      const way = element.isConnected ? element.getBoundingClientRect().bottom - start : Infinity;
      watch.stray = Math.max(watch.stray, Math.abs(way));
      requestAnimationFrame(look);
    };
    look();
  });
  await happen();
  await restingPlace(row(number));
  return page.evaluate(() => (window as unknown as { watch: { stray: number } }).watch.stray);
};

test.each([
  ['a row comes', '1 новая', 9950],
  ['sixty rows come after a pause', '60 новых', 9950],
  ['they come to somebody at the newest row', '60 новых', 9999],
  ['many rows come between them and the newest', '200 за новой', 9950],
  ['the newest row goes', 'Убрать новую', 9950],
  ['an older page comes near that end', '50 старых', 3],
  ['an older page comes far from that end', '50 старых', 9950],
])('the reader keeps their place when %s', async (_, what, reading) => {
  await find(reading);
  // Without this rest the jump itself would count as straying.
  await restingPlace(row(reading));
  expect(await strayOf(reading, () => press(what))).toBeLessThan(1);
});

test('a row grows upwards, and what is below it stands still', async () => {
  await find(9975);
  await restingPlace(row(9975));
  const [newest, grown, older] = await seen();
  const [before, above] = [await boxOf(grown), await boxOf(older)];
  expect(await strayOf(newest, () => row(grown).click())).toBeLessThan(1);
  expect((await boxOf(grown)).height).toBeCloseTo(before.height + 150, 0);
  // With the lower edge of the grown row fixed, the rows above it give way: an older one at 400
  // ends at 250.
  expect((await boxOf(older)).y).toBeCloseTo(above.y - 150, 0);
});

test('the newest row grows upwards too, and stays in sight', async () => {
  expect(await strayOf(10_000, () => row(10_000).click())).toBeLessThan(1);
});

test('the rows stay above the keyboard when it comes and goes', async () => {
  await scroll(3000);
  const [newest] = await seen();
  const size = page.viewportSize()!;
  const { y } = await boxOf(newest);
  await page.setViewportSize({ ...size, height: size.height - 300 });
  // The window loses 300 at its lower edge, and the row goes up by as much: from 500 to 200.
  await expect.poll(async () => (await boxOf(newest)).y).toBeCloseTo(y - 300, 0);
  await page.setViewportSize(size);
  await expect.poll(async () => (await boxOf(newest)).y).toBeCloseTo(y, 0);
});

test('whoever reads the oldest rows finds their place again after a taller window', async () => {
  const size = page.viewportSize()!;
  await find(2);
  const place = await restingPlace(row(3));
  await page.setViewportSize({ ...size, height: size.height + 400 });
  // At this end the row keeps its distance from the top of the window. If it followed the lower
  // edge, it would go down by 400.
  expect(await restingPlace(row(3))).toBe(place);
  // What comes meanwhile moves nothing in sight.
  expect(await strayOf(3, () => press('1 новая'))).toBeLessThan(1);
  expect(await strayOf(3, () => press('50 старых'))).toBeLessThan(1);
  await page.setViewportSize(size);
  await expect.poll(() => restingPlace(row(3))).toBe(place);
});

test.each([
  ['at once', 'Найти сразу', [9990, 9000, 5000, 1]],
  ['gliding', 'Найти', [9990, 9000, 5000, 9999]],
])('a jump %s puts a row in the middle that was never drawn', async (_, way, rows) => {
  const top = (await page.getByRole('status').boundingBox())!;
  // Halfway between the lower edges of the status line and of the window: with 40 and 800 that is
  // 420.
  const middle = (top.y + top.height + page.viewportSize()!.height) / 2;
  for (const number of rows) {
    await find(number, way);
    const strayed = async () => {
      const bottom = await restingPlace(row(number));
      // Half its height above its lower edge is the row's middle: 450 and a height of 60 give 420.
      return Math.abs(bottom - (await boxOf(number)).height / 2 - middle);
    };
    // The last rows at both ends can't get there.
    const isAtEnd = number === 1 || number === 9999;
    if (isAtEnd) await expect.poll(seen).toContain(number);
    else await expect.poll(strayed).toBeLessThan(2);
  }
});

test('it tells which rows can be seen, whatever comes and goes', async () => {
  const told = async () => (await state())!.split('видны: ')[1].split(' ').map(Number);
  for (const change of ['Убрать новую', 'Убрать новую', '1 новая', '60 новых', '50 старых']) {
    await press(change);
    // Compared one way only: the page may tell more rows than are seen whole, but must not leave
    // one out.
    const untold = async () => {
      const all = await told();
      return (await seen()).filter((number) => !all.includes(number));
    };
    await expect.poll(untold, { message: change }).toEqual([]);
  }
});

test('it tells the last position, and each time that the oldest row comes near', async () => {
  // A counter: still 0 at offset 1234, and above 0 once row 1 has been found.
  const ends = async () => Number((await state())!.match(/начало: (\d+)/)![1]);
  await scroll(1234);
  expect(await ends()).toBe(0);
  await find(1);
  await expect.poll(ends).toBeGreaterThan(0);
});
