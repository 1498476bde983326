// Recording a video note on a slow processor, beside a bare page that shows and records the same camera.
import type { Page } from 'playwright-core';

import { droppedFrames } from './droppedFrames';
import { slowedDown } from './slowedDown';
import { report } from './table';
import { startApp, type App } from '../browser/browser';
import { button } from '../browser/steps';

const ROUNDS = 2;
const IDLE = 'Видеосообщение — удерживайте для записи';
const PERMISSIONS = { permissions: ['camera', 'microphone'], hasTouch: true };

/**
 * The round button's middle is at 385, 885, where lostFrames puts the finger down, so the same
 * touches work on both pages. Without touch-action: none the browser could take the movement for a
 * scroll and end the pointer events. The escaped dollar signs leave those templates to the page's
 * own script.
 */
const BARE = `<!doctype html>
  <style>
    body { margin: 0; background: #000 }
    video { position: absolute; top: 283px; left: 31px; width: 350px; height: 350px; border-radius: 50%; object-fit: cover }
    div { position: absolute; left: 360px; top: 860px; width: 50px; height: 50px; border-radius: 50%; background: #74f; touch-action: none }
  </style>
  <video muted></video><div></div>
  <script>
    const button = document.querySelector('div');
    const video = document.querySelector('video');
    button.onpointermove = ({ clientX }) => (button.style.transform = \`translateX(\${clientX - 385}px)\`);
    navigator.mediaDevices
      .getUserMedia({ audio: true, video: { width: 640, height: 480 } })
      .then(async (stream) => {
        video.srcObject = stream;
        await video.play();
        new MediaRecorder(stream, { mimeType: 'video/mp4', videoBitsPerSecond: 1e6 }).start();
      });
  </script>`;

let app: App;

beforeAll(async () => {
  app = await startApp();
}, 100_000);

afterAll(() => app.close());

/**
 * Half a second of playback shows that the camera really delivers pictures. While there is no
 * video element the value is 0, and the wait goes on.
 */
const untilLive = (page: Page) =>
  page.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0.5);

/** A finger holds the button and moves it about. In percent, the frames that the screen didn't get, and the late ones. */
const lostFrames = async (page: Page) => {
  const browser = await page.context().newCDPSession(page);
  // Touches go through the DevTools protocol because the finger has to stay down and move, which a
  // tap cannot do.
  const touch = (type: 'touchStart' | 'touchMove', x: number) =>
    browser.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x, y: 885 }] });
  await touch('touchStart', 385);
  await untilLive(page);
  // Counting begins once the camera is live, so starting it isn't measured.
  const { dropped, late, frames } = await slowedDown(page, () =>
    droppedFrames(page, async () => {
      // About three seconds of movement between x = 305 and x = 385, beginning where the finger
      // already is. The touches aren't awaited: a slow page would otherwise slow the finger down
      // as well.
      for (let step = 0; step < 180; step++) {
        void touch('touchMove', 345 + 40 * Math.cos(step / 10));
        await page.waitForTimeout(16);
      }
    }),
  );
  // Too far for a message.
  await touch('touchMove', 200);
  await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  return { dropped: (100 * dropped) / frames, late: (100 * late) / frames };
};

const openChat = async () => {
  const page = await app.openAs(1, '/chat/user/2', PERMISSIONS);
  // Local storage belongs to an origin, so the app has to be open before the mode can be written,
  // and is then loaded again with the mode in place.
  await page.evaluate(() => localStorage.setItem('composer.captureMode', 'video'));
  await page.reload();
  await button(page, IDLE).waitFor();
  return page;
};

test('the camera, its ring and the controls lose no more frames than a bare camera view', async () => {
  const bytes = Buffer.from(BARE);
  // getUserMedia needs a secure context, so the bare page is served at an address by the app's
  // server rather than written into an empty page.
  const address = app.server.media.add('camera.html', { type: 'text/html', bytes });
  const openBare = () => app.open(address, PERMISSIONS);

  // The first entry is for the bare page, the second for the app. The two figures keep their
  // minimum separately, so they may come from different rounds.
  const best = [openBare, openChat].map(() => ({ dropped: Infinity, late: Infinity }));
  // The pages alternate, so that a slow spell of the machine is less likely to hit just one of
  // them.
  for (let round = 0; round < ROUNDS; round++) {
    for (const [i, open] of [openBare, openChat].entries()) {
      // One at a time: each records.
      const page = await open();
      const { dropped, late } = await lostFrames(page);
      best[i].dropped = Math.min(best[i].dropped, dropped);
      best[i].late = Math.min(best[i].late, late);
      await page.context().close();
    }
  }
  const [bare, own] = best;
  // A difference in percentage points: 3% on the bare page and 4.5% in the app give 1.5, which is
  // under the limit. It is negative when the app loses fewer.
  report(
    'a video note: frames lost more than in a bare camera view',
    own.dropped - bare.dropped,
    '%',
    2,
  );
  // The button follows the finger a frame later then; on a phone, no script is asked.
  report('a video note: late frames', own.late, '%');
}, 200_000);
