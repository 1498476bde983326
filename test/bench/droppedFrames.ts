import type { Page } from 'playwright-core';

const FRAMES = 'disabled-by-default-devtools.timeline.frame';

interface TraceEvent {
  name: string;
  args: { hasPartialUpdate?: boolean };
}

/** Of all frames that came up while something ran, those that the screen didn't get. */
export const droppedFrames = async (page: Page, run: () => Promise<unknown>) => {
  const browser = page.context().browser()!;
  await browser.startTracing(page, { categories: [FRAMES] });
  await run();
  const events: TraceEvent[] = JSON.parse((await browser.stopTracing()).toString()).traceEvents;
  const dropped = events.filter(({ name }) => name === 'DroppedFrame');
  return {
    frames: events.filter(({ name }) => name === 'BeginFrame').length,
    // A partial one showed what scrolls further on, with something else on the page a frame late.
    dropped: dropped.filter(({ args }) => !args.hasPartialUpdate).length,
    /** Those, too: what a script moves is among them. */
    late: dropped.length,
  };
};
