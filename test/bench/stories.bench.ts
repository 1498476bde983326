// Ten authors with ten stories each, a fifth of them videos, from the first one to the last.
import type { Page } from 'playwright-core';

import { report } from './table';
import { startApp, type App } from '../browser/browser';
import { press } from '../browser/steps';

const STORIES = 100;
/** By then everything has been used once. */
const FIRST = 30;

let app: App;

beforeAll(async () => {
  app = await startApp();
}, 300_000);

afterAll(() => app.close());

/** The same picture stands in front, and blurred behind. */
const held = (page: Page) =>
  page.evaluate(() => {
    const media = document.querySelectorAll<HTMLImageElement | HTMLVideoElement>('img, video');
    return new Set(Array.from(media, ({ src }) => src)).size;
  });

test('a hundred stories take no more memory than thirty', async () => {
  const page = await app.open('/dev/story?authors=10&stories=10&paused', { hasTouch: true });
  await press(page, 'Смотреть');
  const cdp = await page.context().newCDPSession(page);
  const heap = async () => {
    await cdp.send('HeapProfiler.collectGarbage');
    return (await cdp.send('Runtime.getHeapUsage')).usedSize;
  };
  let most = 0;
  const goTo = async (story: number) => {
    await page.touchscreen.tap(300, 300);
    await page.getByText(new RegExp(`, история ${story}$`)).waitFor();
    // Once everything has come that a story needs.
    await page.waitForFunction(() =>
      Array.from(document.querySelectorAll('img')).every(({ complete }) => complete),
    );
    most = Math.max(most, await held(page));
  };
  for (let story = 2; story <= FIRST; story++) await goTo(story);
  const before = await heap();
  for (let story = FIRST + 1; story <= STORIES; story++) await goTo(story);
  // What grows a little is the browser's own: compiled code, and its list of what was loaded.
  report(
    `heap after ${STORIES} stories beside that after ${FIRST}`,
    (await heap()) / before,
    'times',
    1.1,
  );
  report('pictures and videos held at a time', most, 'of them', 5);
  await page.context().close();
});
