import type { Page } from 'playwright-core';

/**
 * Counts from now on; what it returns tells how many seconds the page has worked. Those in which the processor was
 * busy with something else are left out.
 */
export const watchWork = async (page: Page) => {
  const cdp = await page.context().newCDPSession(page);
  await cdp.send('Performance.enable', { timeDomain: 'threadTicks' });
  return async () => {
    const { metrics } = await cdp.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration')!.value;
  };
};
