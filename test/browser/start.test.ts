/*
 * Checks what the app does when the scripts of its later screens can't be fetched, by failing
 * those requests in the browser and later letting them through. The page is opened first and
 * reloaded once the requests fail, so scripts it already holds don't count. Recovery is then
 * expected without a further press.
 */
import type { Page, Route } from 'playwright-core';

import { startApp, type App } from './browser';
import { ANYA, ELENA } from './people';
import { longPress } from './steps';

let app: App;

beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

/** Every screen but the first is in a script of its own. */
const SCREENS = '**/screens-*.js';
/**
 * Fails as it does without a network, not with an answer that reports an error.
 */
const cut = (route: Route) => route.abort('internetdisconnected');

const openChatWithoutScreens = async (page: Page) => {
  await page.route(SCREENS, cut);
  await page.reload();
  await page.getByRole('button', { name: /Елена Верескова/ }).click();
};

const composer = (page: Page) => page.getByRole('textbox', { name: 'Сообщение' });

test('a screen that a cut line keeps away comes with the line', async () => {
  const page = await app.openAs(ANYA);
  await openChatWithoutScreens(page);
  await page.getByRole('progressbar').waitFor();
  await page.unroute(SCREENS);
  await composer(page).waitFor();
});

test('a page whose screens went with a newer build loads that one, at the same place', async () => {
  const place = `/chat/user/${ELENA}`;
  const page = await app.openAs(ANYA);
  // Loading the page itself goes through untouched. Only when the app fetches the same address
  // from its scripts does it get a page naming another script, as after a new build.
  await page.route(`${app.server.url}/`, async (route) => {
    if (route.request().isNavigationRequest()) return route.continue();
    // The app asks as soon as it is idle, which may be before the chat is open.
    await page.waitForURL(`**${place}`, { waitUntil: 'commit' });
    // Before the answer, so that the screens can be had by the time the page loads again.
    await page.unroute(SCREENS);
    await route.fulfill({ contentType: 'text/html', body: '<script src="/index-new.js">' });
  });
  await openChatWithoutScreens(page);
  await composer(page).waitFor();
  expect(new URL(page.url()).pathname).toBe(place);
});

test('a menu that a cut line keeps away can be closed, and comes with the line', async () => {
  const page = await app.openAs(ANYA);
  await page.route(SCREENS, cut);
  await page.reload();
  const sign = page.getByRole('dialog').getByRole('progressbar');
  const openMenu = () => longPress(page.getByRole('button', { name: /Елена Верескова/ }), sign);
  await openMenu();
  await page.keyboard.press('Escape');
  await sign.waitFor({ state: 'detached' });

  // This time the dialog stays open while the line returns, and the menu has to take the place of
  // the progress sign.
  await openMenu();
  await page.unroute(SCREENS);
  await page.getByRole('dialog').getByRole('button', { name: 'Удалить чат' }).waitFor();
});
