import type { Locator, Page } from 'playwright-core';

export type Point = readonly [x: number, y: number];

interface Way {
  from: Point;
  to: Point;
}

/** Fingers on the screen, which go their ways at the same time. The more steps, the slower; `stepMs` makes them steady. */
export const moveFingers = async (page: Page, ways: readonly Way[], steps = 10, stepMs = 0) => {
  const browser = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove', share: number) =>
    browser.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: ways.map(({ from, to }, id) => ({
        id,
        x: from[0] + (to[0] - from[0]) * share,
        y: from[1] + (to[1] - from[1]) * share,
      })),
    });
  const moves = [touch('touchStart', 0)];
  for (let step = 1; step <= steps; step++) {
    if (stepMs) await new Promise((resolve) => setTimeout(resolve, stepMs));
    else await moves.at(-1);
    moves.push(touch('touchMove', step / steps));
  }
  await Promise.all(moves);
  await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await browser.detach();
};

/** A finger that rests there until it has brought what it was to bring. */
export const holdFinger = async (page: Page, [x, y]: Point, brings: Locator) => {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] });
  await brings.waitFor();
  await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await browser.detach();
};
