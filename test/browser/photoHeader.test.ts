/*
 * Drives the photo header of a profile by finger, mouse wheel and window size, and then reorders
 * and deletes photos through it. The header isn't measured itself: how far it is open is read from
 * where a line of text below it comes to rest, and which photo it shows from what lies under a
 * fixed point. Movements take time, so most expectations are polled. The photos are compared with
 * the server's own record of the person, which the second test changes.
 */
import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { moveFingers } from './fingers';
import { ANYA, MAXIM } from './people';
import { button, press, restingPlace } from './steps';

let app: App;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

/**
 * Playwright's tap throws on a page that was opened without touch.
 */
const FINGER = { hasTouch: true };

/** A finger that is too slow for the header to run on. */
const pull = (page: Page, way: number) =>
  moveFingers(page, [{ from: [200, 400], to: [200, 400 + way] }], 12, 25);

/** Far, since a busy browser overlooks the first steps, and too slowly to run on to the next but one. */
const turnPage = (page: Page) => moveFingers(page, [{ from: [360, 200], to: [40, 200] }], 30, 20);

/** The photo that fills the header. */
const photoOn = (page: Page) =>
  page.evaluate(() => {
    // The elements at the point come topmost first, and only images directly inside them count, so
    // the first address found belongs to the uppermost picture. With no picture there the result
    // is undefined.
    const pictures = document.elementsFromPoint(200, 200).flatMap((element) => {
      const picture = element.querySelector(':scope > img');
      return picture ? [picture.getAttribute('src')] : [];
    });
    return pictures[0];
  });

test('a profile comes collapsed; a tap or a finger opens its photos, and it goes to the nearer end', async () => {
  const page = await app.openAs(ANYA, `/user/${MAXIM}`, FINGER);
  const { photos } = app.server.world.people.get(MAXIM)!;
  const below = page.getByText('@max_drozd', { exact: true });
  const collapsed = await restingPlace(below);
  expect(collapsed).toBeLessThan(420);

  // Zero digits of precision allow a difference of less than half a pixel: 300.4 passes for 300,
  // 300.6 doesn't.
  const restsAt = (place: number) => expect.poll(() => restingPlace(below)).toBeCloseTo(place, 0);

  // On a collapsed header a sideways finger turns nothing.
  await turnPage(page);
  await page.getByText('Максим Дроздов', { exact: true }).last().tap();
  await expect.poll(() => restingPlace(below)).toBeGreaterThan(collapsed + 200);
  const open = await restingPlace(below);
  // Still the first photo, which also proves that the sideways finger on the collapsed header
  // turned nothing.
  expect(await photoOn(page)).toBe(photos[0]);
  await turnPage(page);
  await expect.poll(() => photoOn(page)).toBe(photos[1]);

  // The two ends lie more than 200 pixels apart, so 60 is less than half the way and the header
  // goes back to open. The longer pull after it ends at the collapsed place.
  await pull(page, -60);
  await restsAt(open);
  await pull(page, -200);
  await restsAt(collapsed);
  // The wheel acts on what lies under the mouse, so the mouse is brought over the page first.
  await page.mouse.move(200, 300);
  await page.mouse.wheel(0, -200);
  await restsAt(open);
  // An open header has to follow the new width: on a wider window the text below it rests lower
  // than before.
  await page.setViewportSize({ width: 430, height: 915 });
  await expect.poll(() => restingPlace(below)).toBeGreaterThan(open);
});

test('one’s own photos can be put first and deleted', async () => {
  const page = await app.openAs(ANYA, '/settings', FINGER);
  const person = app.server.world.people.get(ANYA)!;
  // The addresses are noted before anything changes, because the same record is read again after
  // the reordering and the deletion.
  const [first, second, third] = person.photos;
  await page.getByText('Аня Верескова', { exact: true }).last().tap();
  await button(page, 'Главное фото').waitFor();
  await turnPage(page);
  await press(page, 'Сделать главным');
  await button(page, 'Главное фото').waitFor();
  await expect.poll(() => person.avatarLarge).toBe(second);
  // Making a photo the main one must not turn the page: the second photo stays in view, and it is
  // the one deleted next.
  expect(await photoOn(page)).toBe(second);

  await press(page, 'Удалить фото');
  await press(page, 'Удалить');
  await expect.poll(() => person.photos).toEqual([first, third]);
  // The deleted photo was the main one, so the first of those left takes its place, on the server
  // and then in the header.
  expect(person.avatarLarge).toBe(first);
  await expect.poll(() => photoOn(page)).toBe(first);
});
