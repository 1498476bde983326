// How soon a held button records, beside a bare recorder that tells a hold from a tap in the same way.
import type { Page } from 'playwright-core';

import { report } from './table';
import { startApp, type App } from '../browser/browser';
import { button } from '../browser/steps';

const ROUNDS = 8;
const IDLE = 'Голосовое сообщение — удерживайте для записи';

let app: App;

beforeAll(async () => {
  app = await startApp();
}, 100_000);

afterAll(() => app.close());

interface Watched {
  pressedAt: number;
  /** Of the last recorder, when it had its first sound. */
  recordedAt: number;
}

/** Notes when a finger comes down and when a recorder begins, whoever made it, and adds the bare one. */
const prepare = () => {
  const watched: Watched = { pressedAt: 0, recordedAt: 0 };
  Object.assign(globalThis, { watched });
  addEventListener('pointerdown', () => (watched.pressedAt = performance.now()), true);
  const { start } = MediaRecorder.prototype;
  MediaRecorder.prototype.start = function (...options) {
    this.addEventListener('start', () => (watched.recordedAt = performance.now()));
    start.apply(this, options);
  };

  const bare = document.createElement('button');
  bare.ariaLabel = 'Простая запись';
  bare.style.cssText = 'position: fixed; top: 200px; left: 0; width: 60px; height: 60px';
  bare.onpointerdown = () => {
    const held = setTimeout(async () => {
      const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
      const recorder = new MediaRecorder(stream, { mimeType: 'audio/mp4' });
      recorder.start();
      bare.onpointerup = () => {
        recorder.stop();
        stream.getTracks().forEach((track) => track.stop());
      };
    }, 200);
    bare.onpointerup = () => clearTimeout(held);
  };
  document.body.append(bare);
};

/** The milliseconds from the press to the first recorded sound. */
const untilRecording = async (page: Page, name: string) => {
  await page.evaluate(() => {
    (globalThis as unknown as { watched: Watched }).watched.recordedAt = 0;
  });
  const { x, y, height } = (await button(page, name).boundingBox())!;
  const middle = y + height / 2;
  await page.mouse.move(x + 20, middle);
  await page.mouse.down();
  const time = await page.waitForFunction(() => {
    const { pressedAt, recordedAt } = (globalThis as unknown as { watched: Watched }).watched;
    return recordedAt && recordedAt - pressedAt;
  });
  // Slid away, so that nothing is sent.
  if (name === IDLE) await page.mouse.move(x - 150, middle, { steps: 3 });
  await page.mouse.up();
  await button(page, IDLE).waitFor();
  await page.waitForTimeout(500);
  return (await time.jsonValue()) as number;
};

test('from the press to the first recorded sound', async () => {
  const page = await app.openAs(1, '/chat/user/2', { permissions: ['microphone'] });
  await button(page, IDLE).waitFor();
  await page.evaluate(prepare);
  const names = ['Простая запись', IDLE];
  // They take turns, and the calmest round counts.
  const best = names.map(() => Infinity);
  for (let round = 0; round < ROUNDS; round++) {
    for (const [i, name] of names.entries()) {
      best[i] = Math.min(best[i], await untilRecording(page, name));
    }
  }
  const [bare, own] = best;
  report('a bare recorder, from the press on', bare, 'ms');
  report('a voice message, from the press on', own, 'ms');
  report('the voice message beside the bare recorder', own / bare, 'times', 1.2);
}, 100_000);
