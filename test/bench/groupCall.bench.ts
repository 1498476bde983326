// What a group call takes: processor and memory of a page, and how it answers on a slow phone.
import { execFileSync } from 'node:child_process';
import { randomUUID } from 'node:crypto';

import type { Page } from 'playwright-core';

import { slowedDown } from './slowedDown';
import { report } from './table';
import { TestClient } from '../../server/testClient';
import { startApp, TABLET, type App } from '../browser/browser';
import { joinFromCrowd, openCrowd } from '../browser/crowd';
import { ANYA, ELENA } from '../browser/people';
import { button, press } from '../browser/steps';

const GROUP = 101;
const OTHERS = [2, 3, 4, 5, 11, 6, 7];
const SAMPLE_MS = 3000;

let app: App;

beforeAll(async () => {
  app = await startApp();
}, 100_000);

afterAll(() => app.close());

const answerCall = async () => {
  const permissions = ['camera', 'microphone'];
  const options = { viewport: TABLET, screen: TABLET, permissions, hasTouch: true };
  const page = await app.openAs(ANYA, `/chat/group/${GROUP}`, options);
  const caller = new TestClient(app.server, app.server.tokenFor(ELENA));
  const wanted = { chatId: GROUP, chatType: 'group', media: 'video', clientCallId: randomUUID() };
  const { callId } = await caller.ask<{ callId: string }>('callStart', wanted);
  await press(page, 'Принять');
  await button(page, 'Завершить звонок').waitFor();
  return { page, callId, caller };
};

const running = (page: Page, count: number) =>
  page.waitForFunction(
    (wanted) => {
      // Runs in the page, where outer variables don't exist, so the count comes in as an argument.
      // A video counts once it has a picture size and has played for more than a second, so one
      // that is merely attached doesn't pass.
      const videos = Array.from(document.querySelectorAll('video'));
      return (
        videos.filter(({ currentTime, videoWidth }) => videoWidth && currentTime > 1).length >=
        wanted
      );
    },
    count,
    { timeout: 30_000 },
  );

/** The process that draws the page: it is the one that works most while the page is kept busy. */
const processOf = async (page: Page) => {
  // Process figures are asked of the browser as a whole, not of a page's session, and their
  // `cpuTime` is a running total in seconds.
  const browser = await page.context().browser()!.newBrowserCDPSession();
  const read = async () => {
    const { processInfo } = await browser.send('SystemInfo.getProcessInfo');
    return new Map(processInfo.map(({ id, cpuTime }) => [id, cpuTime]));
  };
  const before = await read();
  await page.evaluate(() => {
    const start = performance.now();
    while (performance.now() - start < 1500);
  });
  const after = await read();
  const worked = (id: number) => after.get(id)! - (before.get(id) ?? 0);
  const id = [...after.keys()].sort((a, b) => worked(b) - worked(a))[0];
  return {
    // A total since the process began, so a caller has to subtract two readings.
    seconds: async () => (await read()).get(id)!,
    // `rss=` prints the number without a heading, in kilobytes, hence the division to megabytes.
    megabytes: () => Number(execFileSync('ps', ['-o', 'rss=', '-p', String(id)])) / 1024,
  };
};

const framesPerSecond = (page: Page) =>
  page.evaluate(async (ms) => {
    const start = performance.now();
    let frames = 0;
    while (performance.now() - start < ms) {
      await new Promise(requestAnimationFrame);
      frames++;
    }
    // The loop ends on a frame, a little past the sample, so the real time is the divisor: 30
    // frames in 3,050 ms give about 9.8 a second.
    return (frames * 1000) / (performance.now() - start);
  }, SAMPLE_MS);

/**
 * From when the page hears of the finger to the frame that shows what it did. How long it waits before is the time
 * of a frame: without a screen, the browser itself draws the videos in between.
 */
const tapTime = async (page: Page, name: string, result: string) => {
  // Not awaited here: it resolves after a pointerdown, which comes only with the tap below.
  const answered = page.evaluate(async (label) => {
    const start = await new Promise<number>((resolve) => {
      const note = () => resolve(performance.now());
      addEventListener('pointerdown', note, { capture: true, once: true });
    });
    // If the label were there before the tap, this would end at once, so `result` must name
    // something that the tap brings up.
    while (!document.querySelector(`[aria-label="${label}"]`)) {
      await new Promise(requestAnimationFrame);
    }
    return performance.now() - start;
  }, result);
  await button(page, name).tap();
  return answered;
};

test('a call of eight is light, and answers at once on a slow phone', async () => {
  const crowd = await openCrowd(app);
  const { page, callId, caller } = await answerCall();
  const work = await processOf(page);
  let others = 0;
  // `others` carries on from count to count: one joins for 2, two more for 4 and four more for 8,
  // which uses up the seven in `OTHERS`.
  for (const count of [2, 4, 8]) {
    for (; others < count - 1; others++) {
      await joinFromCrowd(app, crowd, callId, OTHERS[others]);
    }
    await running(page, count);
    const start = await work.seconds();
    await page.waitForTimeout(SAMPLE_MS);
    // Processor seconds per second of waiting: 1.5 seconds used in 3 give 50 %. Several threads
    // together can take it above 100.
    const share = ((await work.seconds()) - start) / (SAMPLE_MS / 1000);
    report(`a call of ${count}: processor`, share * 100, '%');
    report(`a call of ${count}: memory`, work.megabytes(), 'MB');
  }
  await slowedDown(page, async () => {
    const frameMs = 1000 / (await framesPerSecond(page));
    report('eight videos, slow phone: time of a frame', frameMs, 'ms', 67);
    const times: number[] = [];
    // The two taps undo each other, so each round starts from the same state and waits for a label
    // that isn't there yet.
    for (let round = 0; round < 5; round++) {
      times.push(await tapTime(page, 'Все участники', 'Скрыть участников'));
      times.push(await tapTime(page, 'Скрыть участников', 'Все участники'));
    }
    // Of ten sorted times this is the sixth, the upper of the two in the middle.
    const [median] = times.sort((a, b) => a - b).slice(5);
    report('eight videos, slow phone: a tap is answered', median, 'ms', 100);
  });
  caller.close();
});
