import type { Page } from 'playwright-core';

import { startApp, TABLET, type App } from './browser';
import { sheetJourney } from './sheet';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

const sizeOf = (page: Page, text: string) =>
  page.getByText(text).evaluate((element) => getComputedStyle(element).fontSize);

const backgroundOf = (page: Page) =>
  page.evaluate(() => {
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
  for (const restart of [false, true]) {
    if (restart) await page.reload();
    await expect.poll(() => sizeOf(page, body)).toBe('22px');
    expect(await backgroundOf(page)).toBe('rgb(15, 17, 20)');
  }
});

test('texts shrink on a tablet, not on a wide window of a phone', async () => {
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
  await text.evaluate((element) => (element.textContent = 'Коротко'));
  await more.waitFor({ state: 'detached' });
});

test('dialogs and menus', async () => sheetJourney(await app.open('/dev/ui'), app.server.url));
