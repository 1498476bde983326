// What people do in more than one of the tests.
import type { Locator, Page } from 'playwright-core';

type HoverOptions = Parameters<Locator['hover']>[0];

/** For `waitFor`. */
export const isGone = { state: 'detached' } as const;

export const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true });

/** Of several with this name the one on top; once it has been drawn, for the app ignores what comes before. */
export const press = async (page: Page, name: string | RegExp) => {
  const target = button(page, name).last();
  await target.click({ trial: true });
  await page.evaluate(() => new Promise(requestAnimationFrame));
  await target.click();
};

/** The row of a message. */
export const message = (page: Page, text: string) =>
  page.locator('[id^=zl-msg-]').filter({ has: page.getByText(text, { exact: true }) });

export const words = (page: Page, text: string) =>
  message(page, text).getByText(text, { exact: true });

/** Lifts the finger once it has brought what it was to bring: nobody knows how long a busy machine takes for that. */
export const longPress = async (on: Locator, brings: Locator, options?: HoverOptions) => {
  const { mouse } = on.page();
  await on.hover(options);
  await mouse.down();
  await brings.waitFor({ state: 'attached' });
  await mouse.up();
};

export const messageMenu = (page: Page) => page.locator('#zl-focus-menu');

export const openMenu = async (page: Page, text: string) => {
  // Until then it has none.
  await message(page, text).getByLabel('Отправляется').waitFor(isGone);
  await longPress(words(page, text), messageMenu(page));
};

/** A finger may take its time: on a busy machine a press or a swipe would become a long press. */
export const withoutLongPress = async (page: Page, act: () => Promise<unknown>) => {
  const timers = await page.evaluateHandle(() => {
    const { setTimeout } = window;
    const wait = (happen: () => void, ms = 0) => setTimeout(happen, ms < 300 ? ms : 60_000);
    Object.assign(window, { setTimeout: wait });
    return { setTimeout };
  });
  await act();
  await timers.evaluate((known) => void Object.assign(window, known));
};

/**
 * For a page: what gives up after some seconds does so after minutes. On a busy machine the seconds pass before a
 * camera or an answer is there.
 */
export const giveUpLate = () => {
  const { setTimeout } = window;
  const wait = (act: () => void, ms = 0, ...values: []) =>
    setTimeout(act, ms < 2000 ? ms : 100 * ms, ...values);
  Object.assign(window, { setTimeout: wait });
};

/** Tells how many seconds the page has worked since now. Others on a busy machine don't count. */
export const countWork = async (page: Page) => {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Performance.enable', { timeDomain: 'threadTicks' });
  const worked = async () => {
    const { metrics } = await browser.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration')!.value;
  };
  const before = await worked();
  return async () => (await worked()) - before;
};

/** In the menu of a message. */
export const choose = async (page: Page, text: string, action: string) => {
  await openMenu(page, text);
  await press(page, action);
};

/** Where it ends, once it has rested for longer than a list watches its jumps. */
export const restingPlace = (row: Locator) =>
  row.evaluate(async (element) => {
    let [start, end] = [NaN, NaN];
    for (let frames = 0; frames < 20; frames++) {
      const { top, bottom } = element.getBoundingClientRect();
      if (top !== start || bottom !== end) frames = 0;
      [start, end] = [top, bottom];
      await new Promise(requestAnimationFrame);
    }
    return end;
  });

/** Three taps at one place, a fifth of a second apart, however busy the machine is. */
export const tapImpatiently = async (page: Page, on: Locator) => {
  const { x, y } = (await on.boundingBox())!;
  const touchPoints = [{ x: x + 10, y: y + 10 }];
  const browser = await page.context().newCDPSession(page);
  const start = Date.now() / 1000;
  for (let tap = 0; tap < 3; tap++) {
    const timestamp = start + tap / 5;
    await browser.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints, timestamp });
    await browser.send('Input.dispatchTouchEvent', {
      type: 'touchEnd',
      touchPoints: [],
      timestamp,
    });
  }
};

interface Place {
  x: number;
  y: number;
}

/**
 * Drags what the mouse holds. A busy page hears only of the last of several moves in one frame, and the gestures
 * overlook a single one that leaves their view at once.
 */
export const drag = async (
  page: Page,
  from: Place,
  [right, down]: readonly number[],
  steps = 4,
) => {
  for (let step = 1; step <= steps; step++) {
    await page.mouse.move(from.x + (right * step) / steps, from.y + (down * step) / steps);
    await page.evaluate(() => new Promise(requestAnimationFrame));
  }
};
