import type { CDPSession, Page } from 'playwright-core';

import { droppedFrames } from './droppedFrames';
import { slowedDown } from './slowedDown';
import { report } from './table';
import { watchWork } from './work';
import type { App } from '../browser/browser';

/** px a second. */
const SPEED = 4000;
const DRAG = 500;

interface Scrolled {
  /** How far the wheel or the finger goes, one after the other. */
  distances: readonly number[];
  by?: 'wheel' | 'finger';
  /** What a row looks like, and where on the screen one has to be. */
  row: string;
  rowsAt: readonly number[];
}

/** Adds up how long a part of the list was empty because its rows weren't drawn yet. */
const watchForGaps = ({ row, rowsAt }: Pick<Scrolled, 'row' | 'rowsAt'>) => {
  const sums = { all: 0, empty: 0 };
  let last = performance.now();
  const look = () => {
    const now = performance.now();
    sums.all += now - last;
    if (!rowsAt.every((y) => document.elementFromPoint(200, y)?.closest(row))) {
      sums.empty += now - last;
    }
    last = now;
    requestAnimationFrame(look);
  };
  requestAnimationFrame(look);
  Object.assign(window, { gaps: sums });
};

const turnWheel = (cdp: CDPSession, yDistance: number) =>
  cdp.send('Input.synthesizeScrollGesture', {
    x: 200,
    y: 500,
    yDistance,
    speed: SPEED,
    gestureSourceType: 'mouse',
  });

/** One drag after the other, since a finger has no more than the screen. */
const drag = async (cdp: CDPSession, distance: number) => {
  const way = Math.sign(distance) * DRAG;
  for (let left = Math.abs(distance); left > 0; left -= DRAG) {
    const touch = (type: 'touchStart' | 'touchMove', share: number) => {
      const y = 500 + way * (share - 0.5);
      return cdp.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x: 200, y }] });
    };
    const start = performance.now();
    const moves = [touch('touchStart', 0)];
    for (let share = 0; share < 1;) {
      await new Promise((resolve) => setTimeout(resolve, 16));
      share = Math.min(1, ((performance.now() - start) * SPEED) / 1000 / DRAG);
      moves.push(touch('touchMove', share));
    }
    await Promise.all(moves);
    await cdp.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  }
};

/** Scrolls on a slow processor, and reports what was dropped and what stayed empty. */
export const measureScrolling = async (
  page: Page,
  what: string,
  { distances, by = 'wheel', ...rows }: Scrolled,
) => {
  const cdp = await page.context().newCDPSession(page);
  const move = by === 'wheel' ? turnWheel : drag;
  const { dropped, late, frames, gaps } = await slowedDown(page, async () => {
    await page.evaluate(watchForGaps, rows);
    const counted = await droppedFrames(page, async () => {
      for (const distance of distances) await move(cdp, distance);
    });
    const gaps = await page.evaluate(
      () => (window as unknown as { gaps: { all: number; empty: number } }).gaps,
    );
    return { ...counted, gaps };
  });

  report(`${what}: dropped frames`, dropped, `of ${frames}`);
  report(`${what}: late frames`, late, `of ${frames}`);
  report(`${what}: part of the list empty`, (100 * gaps.empty) / gaps.all, '% of the time');
  return { dropped: dropped / frames, late: late / frames };
};

const MESSAGE = '[id^="zl-msg-"]';

/** Opens a chat from the list, whose history is to hold these records, scrolls through it and goes back. */
export const scrollChat = async (
  app: App,
  page: Page,
  { name, what, records }: { name: RegExp; what: string; records: object[] },
) => {
  app.server.faults.answerNext('getChatHistory', records);
  // A mouse that stays there would have the browser look again and again at what scrolls under it.
  await page.getByRole('button', { name }).first().tap();
  await page.locator(MESSAGE).first().waitFor();
  await page.waitForTimeout(3000);
  const secondsOfWork = await watchWork(page);
  const frames = await measureScrolling(page, what, {
    distances: [6000, 6000, -6000],
    by: 'finger',
    row: MESSAGE,
    rowsAt: [200, 700],
  });
  const work = await secondsOfWork();
  await page.goBack();
  await page.locator(MESSAGE).first().waitFor({ state: 'detached' });
  return { ...frames, work };
};

/** To compare with: nothing but texts in the same kind of list. */
export const scrollPlainTexts = async (app: App) => {
  const page = await app.open('/dev/invertedList', { hasTouch: true });
  await page.getByRole('listitem').first().waitFor();
  return measureScrolling(page, 'plain texts', {
    distances: [4000, -4000, 4000],
    by: 'finger',
    row: '[role=listitem]',
    rowsAt: [300, 800],
  });
};
