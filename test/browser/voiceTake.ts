// How a finger records its voice.
import type { Locator, Page } from 'playwright-core';

import { clockFrom } from './devices';
import { button } from './steps';

export const IDLE = 'Голосовое сообщение — удерживайте для записи';
export const HELD = 'Идёт запись — нажмите, чтобы остановить';
export const LOCKED = 'Идёт запись — нажмите, чтобы отправить';

export const middleOf = async (place: Locator) => {
  const { x, y, width, height } = (await place.boundingBox())!;
  return { x: x + width / 2, y: y + height / 2 };
};

export const untilClock = (page: Page, seconds: number) =>
  page.locator('#zl-composer').getByText(clockFrom(seconds)).waitFor();

/** Puts a finger on the button, and waits until there is enough for a message. */
export const hold = async (page: Page) => {
  // Once it has come to rest after the last take.
  await button(page, IDLE).hover();
  const { x, y } = await middleOf(button(page, IDLE));
  await page.mouse.down();
  await untilClock(page, 2);
  return { x, y };
};

/** Goes on, as a finger does, until the page shows that it has come far enough. */
export const slide = async (
  page: Page,
  from: { x: number; y: number },
  [right, down]: readonly number[],
  isFar: () => Promise<boolean>,
) => {
  let way = 0;
  const goOn = async () => {
    way = Math.min(way + 20, 300);
    await page.mouse.move(from.x + right * way, from.y + down * way);
    return isFar();
  };
  await expect.poll(goOn).toBe(true);
  await page.mouse.up();
};

export const lock = async (page: Page) => {
  const at = await hold(page);
  await slide(page, at, [0, -1], async () => (await button(page, LOCKED).count()) > 0);
};
