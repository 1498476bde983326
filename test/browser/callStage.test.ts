/*
 * Tries out the pictures and controls of a call with fingers, keys and the wheel, on the app's
 * /dev pages, so no test has to place a call. A test opens its page in a given state, measures
 * where things are, acts there and waits for the result. The expected positions are pixels and
 * depend on the viewport that the test has chosen.
 */
import type { Page } from 'playwright-core';

import { startApp, TABLET, type App } from './browser';
import { moveFingers, type Point } from './fingers';
import { button, isGone, press, tapImpatiently } from './steps';

let app: App;
beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

const OWN = 'Вы. Нажмите, чтобы поменять местами';
const PEER = 'Собеседник. Нажмите, чтобы поменять местами';
/**
 * Exact, because the name would otherwise be found inside longer ones, too.
 */
const ownAlone = (page: Page) => page.getByRole('img', { name: 'Вы', exact: true });

/**
 * The centre in pixels: a box at x 20 that is 80 wide gives 60. The button has to be visible, or
 * there is no box to measure.
 */
const middleOf = async (page: Page, name: string): Promise<Point> => {
  const { x, y, width, height } = (await button(page, name).boundingBox())!;
  return [x + width / 2, y + height / 2];
};

test('a tap on the small picture makes it large; a finger drags it into a corner', async () => {
  const page = await app.open('/dev/callStage', { hasTouch: true, viewport: TABLET });
  await button(page, OWN).tap();
  const small = button(page, PEER);
  await small.waitFor();

  // Let go at 200, 450, the picture doesn't stay there but moves on to the nearest corner. On a
  // screen 800 high, 450 is in the lower half, so it ends at the left with its middle at 60, and
  // further down than it was dropped.
  await moveFingers(page, [{ from: await middleOf(page, PEER), to: [200, 450] }]);
  await expect.poll(async () => (await middleOf(page, PEER))[0]).toBe(60);
  expect((await middleOf(page, PEER))[1]).toBeGreaterThan(450);

  // With one picture less there is nothing to swap, and the own one is small again.
  await press(page, 'Камера собеседника');
  await ownAlone(page).waitFor();
});

test('whoever taps a call without controls, perhaps in haste, only brings them back', async () => {
  const page = await app.open('/dev/callStage', { hasTouch: true });
  const show = button(page, 'Показать панель управления');
  // This button is there only while the controls are hidden, so the test starts from a bare stage.
  await show.waitFor();
  // The taps land where the button to hang up will appear. They may bring the controls back, but
  // mustn't end the call, which is checked at the end.
  await tapImpatiently(page, button(page, 'Завершить'));
  await show.waitFor(isGone);
  await button(page, 'Своя камера').tap();
  await button(page, OWN).waitFor(isGone);
  expect(await page.getByText('Конец').count()).toBe(0);
});

test('a long press on a tile counts, however the browser sees it', async () => {
  const page = await app.open('/dev/callStage?tiles', { hasTouch: true });
  const { x, y } = (await page
    .getByRole('img', { name: /^Елена/ })
    .first()
    .boundingBox())!;
  const at = [x + 20, y + 20] as const;
  // What is touched before it has been drawn doesn't count.
  await page.evaluate(() => new Promise(requestAnimationFrame));
  // From and to are the same point: the finger rests there and doesn't drag.
  await moveFingers(page, [{ from: at, to: at }], 7, 100);
  await page.getByText('Нажато долго').waitFor();
});

test('a finger turns the pages of a group call, whatever was shown before and however bare the stage is', async () => {
  const page = await app.open('/dev/groupCall?people=14&mode=speaker', { hasTouch: true });
  // Resolves once the controls have hidden themselves.
  const isBare = () => button(page, 'Показать панель управления').waitFor();
  const onPage = (number: number) => page.getByRole('slider', { name: `Страница ${number}` });
  await button(page, 'Вид').tap();
  await onPage(1).waitFor();
  await isBare();
  // The finger goes 200 to the left, which turns to the next page.
  await moveFingers(page, [{ from: [300, 300], to: [100, 300] }]);
  await onPage(2).waitFor();

  // Two taps in haste would fill the screen with the picture.
  await isBare();
  await tapImpatiently(page, page.getByRole('img', { name: 'Даша Верескова' }));
  await button(page, 'Показать панель управления').waitFor(isGone);
  await isBare();
  await onPage(2).waitFor();
  expect(await page.getByRole('img', { name: /закреплён/ }).count()).toBe(0);
});

test('keys and the wheel move the thumbnails, and never the stage', async () => {
  const page = await app.open('/dev/groupCall?people=20&mode=speaker', { viewport: TABLET });
  const main = page.getByRole('img', { name: 'Максим Дроздов' }).first();
  const before = await main.boundingBox();
  // Whether the focused element lies within the height of the window, top and bottom included.
  const isInSight = () =>
    page.evaluate(() => {
      const { top, bottom } = document.activeElement!.getBoundingClientRect();
      return top >= 0 && bottom <= innerHeight;
    });
  const all = button(page, 'Все участники, 20');
  // Goes on by Tab until the chip at the end of the thumbnails has the focus. Whatever gets the
  // focus on the way has to be scrolled into sight.
  while (!(await all.evaluate((chip) => chip === document.activeElement))) {
    await page.keyboard.press('Tab');
    await expect.poll(isInSight).toBe(true);
  }
  expect(await main.boundingBox()).toEqual(before);

  // The pointer is put over the thumbnails near the right edge, at x 1220, for the wheel acts on
  // what lies under it.
  await page.mouse.move(TABLET.width - 60, 300);
  await page.mouse.wheel(0, -5000);
  // Scrolled back to the start, the list has its last chip below the screen again, at a y of more
  // than 800.
  await expect.poll(async () => (await all.boundingBox())!.y).toBeGreaterThan(TABLET.height);
});
