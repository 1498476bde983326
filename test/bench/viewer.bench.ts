// Looking at photos on a slow processor, beside a bare page on which the browser does the same.
import type { Page } from 'playwright-core';

import { droppedFrames } from './droppedFrames';
import { slowedDown } from './slowedDown';
import { report } from './table';
import { startApp, type App } from '../browser/browser';
import { moveFingers } from '../browser/fingers';

const PHOTOS = 200;
const FRAME_MS = 16;

let app: App;
let photos: string[];

/** Each under an address of its own, so that the browser reads every one anew. */
const takePhotos = async () => {
  const page = await app.open();
  // Thousands of half transparent rectangles over each other give the JPEG detail to decode, which
  // a plain area would not. The data URL is cut at its comma, as what follows is the base64 that
  // Buffer reads below.
  const taken = await page.evaluate(async () => {
    const canvas = document.createElement('canvas');
    [canvas.width, canvas.height] = [1280, 960];
    const context = canvas.getContext('2d')!;
    for (let i = 0; i < 3000; i++) {
      context.fillStyle = `hsl(${i % 360} 60% 50% / 0.5)`;
      context.fillRect((i * 97) % 1280, (i * 61) % 960, 90, 70);
    }
    return canvas.toDataURL('image/jpeg', 0.85).split(',')[1];
  });
  await page.context().close();
  const file = { type: 'image/jpeg', bytes: Buffer.from(taken, 'base64') };
  // The bytes are the same for all photos, and only the names differ, from 0 to 199.
  return Array.from({ length: PHOTOS }, (_, i) => app.server.media.add(`${i}`, file));
};

/** Pages that the browser turns, and a photo that follows the finger. */
const barePage = (addresses: readonly string[]) => `<!doctype html>
  <style>
    body { margin: 0; background: #000 }
    div { display: flex; height: 100vh; overflow: auto hidden; scroll-snap-type: x mandatory; touch-action: pan-x }
    img { width: 100vw; flex: none; object-fit: contain; scroll-snap-align: start; scroll-snap-stop: always }
  </style>
  <div>${addresses.map((address) => `<img src="${address}">`).join('')}</div>
  <script>
    const pager = document.querySelector('div');
    let start = 0;
    pager.onpointerdown = ({ clientY }) => (start = clientY);
    pager.onpointermove = ({ clientY }) => (pager.style.transform = \`translateY(\${clientY - start}px)\`);
    pager.onpointerup = () => (pager.style.transform = '');
  </script>`;

/**
 * The finger goes 290 pixels to the left, which brings the next photo.
 */
const turn = (page: Page) => moveFingers(page, [{ from: [350, 400], to: [60, 400] }], 12, FRAME_MS);
/**
 * The fingers start 50 pixels apart and end 290 apart, so this enlarges the photo, by almost six
 * times if it follows them exactly.
 */
const pinch = (page: Page) =>
  moveFingers(
    page,
    [
      { from: [180, 450], to: [60, 450] },
      { from: [230, 450], to: [350, 450] },
    ],
    30,
    FRAME_MS,
  );
/** Up and down, and not far enough to close anything. */
const dragAway = (page: Page) =>
  moveFingers(page, [{ from: [200, 300], to: [200, 390] }], 30, FRAME_MS);

/**
 * Gives the percentage of frames that were dropped or late while run was going: 6 of 300 are 2.
 * The half second afterwards counts too, so that the movement with which a page settles is part of
 * the figure.
 */
const share = (kind: 'dropped' | 'late', page: Page, run: () => Promise<unknown>) =>
  slowedDown(page, async () => {
    const counted = await droppedFrames(page, async () => {
      await run();
      await page.waitForTimeout(500);
    });
    return (100 * counted[kind]) / counted.frames;
  });

/**
 * The photo's button opens the viewer, and the close button tells that it is there. Gestures sent
 * before that would land on the page beneath.
 */
const openViewer = async (page: Page) => {
  await page.getByLabel('Открыть 1', { exact: true }).click();
  await page.getByLabel('Закрыть').waitFor();
};

/**
 * One after the other, as gestures that overlapped would mix their touches.
 */
const times = async (count: number, run: () => Promise<unknown>) => {
  for (let i = 0; i < count; i++) await run();
};

// The photos come second because the app draws them in its browser and serves them from its
// server.
beforeAll(async () => {
  app = await startApp();
  photos = await takePhotos();
}, 300_000);

afterAll(() => app.close());

const visit = (addresses: readonly string[]) => {
  const items = addresses.map((url) => ({ type: 'image', url }));
  return app.open(`/dev/viewer?items=${JSON.stringify(items)}`, {
    hasTouch: true,
  });
};

test('the viewer moves as smoothly as a page without script', async () => {
  // Five turns from the first photo, one at a time, reach the sixth, so ten are enough to keep the
  // gesture away from the end. Both pages show the same ten.
  const few = photos.slice(0, 10);
  const bytes = Buffer.from(barePage(few));
  const bare = await app.open(app.server.media.add('bare.html', { type: 'text/html', bytes }), {
    hasTouch: true,
  });
  const page = await visit(few);
  // Gives the page a second to load, so that this doesn't count as lost frames.
  await page.waitForTimeout(1000);

  const openAndClose = async () => {
    await openViewer(page);
    // The pause leaves the opening time to finish before Escape. Waiting until the dialog has gone
    // lets the next round start from a closed viewer.
    await page.waitForTimeout(400);
    await page.keyboard.press('Escape');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
  };
  // The first time the browser still compiles it.
  await openAndClose();
  // The bare page has nothing to open, so this figure is held against a limit of its own.
  const opening = await share('late', page, () => times(5, openAndClose));
  report('viewer, opening and closing: late frames', opening, '%', 20);
  // openAndClose has left the viewer closed, and the gestures need it open.
  await openViewer(page);
  const gestures = [
    // The browser itself moves the pages, while the script draws the next one.
    ['turning', 'dropped', turn],
    ['dragging', 'late', dragAway],
    ['pinching', 'late', pinch],
  ] as const;
  for (const [name, kind, gesture] of gestures) {
    const repeat = (on: Page) => share(kind, on, () => times(5, () => gesture(on)));
    // The bare page is measured right before the app with the same gesture, so both meet much the
    // same machine. With 4% there and 11% in the app, 7 is reported.
    const plain = await repeat(bare);
    const more = (await repeat(page)) - plain;
    report(`viewer, ${name}: ${kind} frames more than on a bare page`, more, '%', 10);
  }
  await bare.context().close();
  await page.context().close();
});

test('200 photos take no more memory than three', async () => {
  const page = await visit(photos);
  await openViewer(page);
  const cdp = await page.context().newCDPSession(page);
  // Collecting garbage first leaves what is still referenced. This is the script's heap, which
  // says little about decoded pictures, so the images are counted separately at the end.
  const heap = async () => {
    await cdp.send('HeapProfiler.collectGarbage');
    return (await cdp.send('Runtime.getHeapUsage')).usedSize;
  };
  const turnTo = async (number: number) => {
    // Without the animation, which would take minutes.
    await page.evaluate((index) => {
      // The pager is found by its width, not by a name: with 200 photos, one to a screen, it is
      // far wider than ten screens. Photos count from 1 and scroll positions from 0, hence the
      // index of number - 1.
      const pages = Array.from(document.querySelectorAll('[role=dialog] div'));
      const pager = pages.find(({ scrollWidth }) => scrollWidth > 10 * innerWidth)!;
      pager.scrollLeft = index * innerWidth;
    }, number - 1);
    // The label changes once the viewer has followed the jump. Without this wait, the loop could
    // rush past photos that were never drawn.
    await page.getByText(`${number} из ${PHOTOS}`, { exact: true }).waitFor();
  };
  // The first ten warm things up, so that what is set up once is already in the heap before the
  // comparison. If the other 190 left something behind, the ratio would rise.
  for (let number = 2; number <= 10; number++) await turnTo(number);
  const before = await heap();
  for (let number = 11; number <= PHOTOS; number++) await turnTo(number);
  // What grows a little is the browser's own: compiled code, and its list of what was loaded.
  report('heap after 200 photos beside that after 10', (await heap()) / before, 'times', 1.1);
  // Counted at the last photo, after all 200 have been shown: a viewer that kept its earlier
  // images would have far more than the limit allows.
  const drawn = await page.getByRole('dialog').locator('img').count();
  report('photos held at a time', drawn, 'photos', 4);
  await page.context().close();
});
