/*
 * Slows a page's processor four times through a protocol session, runs the given work, and
 * restores full speed before handing back the result.
 */
import type { Page } from 'playwright-core';

export const SLOWDOWN = 4;

/** Runs something with the processor slowed down. */
export const slowedDown = async <Result>(page: Page, run: () => Promise<Result>) => {
  const cdp = await page.context().newCDPSession(page);
  await cdp.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  const result = await run();
  await cdp.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  return result;
};
