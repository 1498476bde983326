/*
 * Checks the building blocks of the interface on the page at /dev/ui: the theme, text sizes, texts
 * that are cut, and sheets. Sizes and colours are read as the browser computes them, and a sheet
 * is first left to come to rest before its place is measured or it is touched. The app is shared
 * by the tests, but each opens a page of its own, so a chosen theme doesn't reach the next one.
 */
import type { Locator, Page } from 'playwright-core';

import { startApp, TABLET, type App } from './browser';
import { sheetJourney } from './sheet';
import { button, isGone, press, restingPlace, tapImpatiently } from './steps';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

const sizeOf = (page: Page, text: string) =>
  page.getByText(text).evaluate((element) => getComputedStyle(element).fontSize);

const backgroundOf = (page: Page) =>
  page.evaluate(() => {
    // The elements come topmost first. Those without a colour of their own are passed over, which
    // leaves the colour that is really seen in the lower right corner.
    const at = document.elementsFromPoint(innerWidth - 2, innerHeight - 2);
    const colours = at.map((element) => getComputedStyle(element).backgroundColor);
    return colours.find((colour) => colour !== 'rgba(0, 0, 0, 0)');
  });

test('theme and text size change at once and survive a restart', async () => {
  const page = await app.open('/dev/ui');
  const body = 'body: Съешь ещё этих мягких булок';
  expect(await sizeOf(page, body)).toBe('17px');

  await page.getByRole('tab', { name: 'Тёмная' }).click();
  await page.getByRole('tab', { name: 'Очень крупный' }).click();
  // The first round looks right after the choice, the second after the page has been loaded anew.
  for (const restart of [false, true]) {
    if (restart) await page.reload();
    await expect.poll(() => sizeOf(page, body)).toBe('22px');
    expect(await backgroundOf(page)).toBe('rgb(15, 17, 20)');
  }
});

test('texts shrink on a tablet, not on a wide window of a phone', async () => {
  // Wider than a phone usually is, but only 500 high: the width alone must not make it a tablet.
  const wide = { width: 1000, height: 500 };
  const tablet = await app.open('/dev/ui', { viewport: TABLET, screen: TABLET });
  const phone = await app.open('/dev/ui', { viewport: wide, screen: wide });
  expect(await sizeOf(tablet, 'body: Съешь')).toBe('14px');
  expect(await sizeOf(phone, 'body: Съешь')).toBe('17px');
});

test('a long text is cut, until it is short', async () => {
  const page = await app.open('/dev/ui');
  const more = page.getByRole('button', { name: 'ещё' });
  await more.waitFor();
  const text = more.locator('..').locator('[dir=auto]').first();
  // Changed behind the back of the app, so the button can only go if the page notices by itself
  // that the text now fits.
  await text.evaluate((element) => (element.textContent = 'Коротко'));
  await more.waitFor({ state: 'detached' });
});

test('dialogs and menus', async () => sheetJourney(await app.open('/dev/ui'), app.server.url));

test('a sheet follows a finger, wherever on it that begins', async () => {
  const page = await app.open('/dev/ui', { hasTouch: true });
  const browser = await page.context().newCDPSession(page);
  const sheet = page.locator('#zl-action-sheet');
  // Touches are sent one by one, so that the finger can rest on the glass while the sheet is
  // measured. The end of a touch has no points, hence the empty list.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: object[]) =>
    browser.send('Input.dispatchTouchEvent', { type, touchPoints: touchPoints as [] });
  const open = async (name: string) => {
    await press(page, name);
    await restingPlace(sheet);
  };
  /** How far the sheet has gone along before the finger is lifted. */
  const swipe = async (on: Locator, distance: number) => {
    const before = await restingPlace(sheet);
    const { x, y } = (await on.boundingBox())!;
    // A scrolled text may begin above the window. The finger then starts at 310, where it can be
    // put down.
    const finger = { x: x + 60, y: Math.max(y, 300) + 10 };
    await touch('touchStart', finger);
    for (let step = 1; step <= 10; step++) {
      await touch('touchMove', { ...finger, y: finger.y + (distance * step) / 10 });
    }
    // Measured before the finger is lifted, because the sheet may go back afterwards.
    const way = (await restingPlace(sheet)) - before;
    await touch('touchEnd');
    return way;
  };

  await open('Вопрос');
  for (const part of [sheet.getByRole('heading'), sheet.getByRole('button').first()]) {
    expect(await swipe(part, 50)).toBeGreaterThan(30);
  }
  await page.keyboard.press('Escape');
  await sheet.waitFor(isGone);

  // What has been scrolled scrolls back first.
  await open('Длинный текст');
  const text = sheet.getByText('1. Текст');
  expect(await swipe(text, 50)).toBeGreaterThan(30);
  // The finger goes up by 100, which scrolls the text and leaves the sheet alone. The 50 down that
  // follow only take back half of that, so the sheet still doesn't move.
  expect(await swipe(text, -100)).toBe(0);
  expect(await swipe(text, 50)).toBe(0);
});

test('while a sheet closes, what lies under it can be pressed', async () => {
  const page = await app.open('/dev/ui');
  await press(page, 'Вопрос');
  const sheet = page.locator('#zl-action-sheet');
  await restingPlace(sheet);
  // All of this runs inside the page, because the sheet may be gone before a second call from the
  // test arrives.
  const isOpen = await sheet.evaluate(async (card) => {
    const { x, y } = card.getBoundingClientRect();
    const isHit = () => card.contains(document.elementFromPoint(x + 100, y + 40));
    const before = isHit();
    card.querySelector('button')!.click();
    // Ends when the point belongs to something else or the card has been removed. Only the first
    // is right, so the card must still be in the document then.
    while (isHit() && card.isConnected) await new Promise(requestAnimationFrame);
    return [before, card.isConnected];
  });
  expect(isOpen).toEqual([true, true]);
});

test('impatient taps open a sheet, and leave it open', async () => {
  const page = await app.open('/dev/ui', { hasTouch: true });
  const opener = button(page, 'Сообщение');
  await opener.scrollIntoViewIfNeeded();
  await tapImpatiently(page, opener);
  const sheet = page.locator('#zl-action-sheet');
  await restingPlace(sheet);
  // The first tap meant to close it. Had the impatient ones closed it already, it wouldn't have
  // come to rest above.
  await page.touchscreen.tap(200, 20);
  await sheet.waitFor(isGone);
});
