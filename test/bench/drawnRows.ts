import type { Page } from 'playwright-core';

interface Fiber {
  type: unknown;
  flags: number;
  memoizedProps: { row?: { key: string } } | null;
  alternate: Fiber | null;
  child: Fiber | null;
  sibling: Fiber | null;
}

/** React tells its developer tools of everything it draws, in the built page too; this listens in their place. */
const listen = () => {
  const PERFORMED_WORK = 1;
  const drawn = new Set<string>();
  const visit = (fiber: Fiber, before: Fiber | null) => {
    const row = typeof fiber.type !== 'string' && fiber.memoizedProps?.row;
    if (row && fiber.flags & PERFORMED_WORK) drawn.add(row.key);
    if (before && fiber.child === before.child) return;
    for (let child = fiber.child; child; child = child.sibling) visit(child, child.alternate);
  };
  Object.assign(window, {
    drawnRows: drawn,
    __REACT_DEVTOOLS_GLOBAL_HOOK__: {
      supportsFiber: true,
      inject: () => 1,
      onCommitFiberRoot: (_: number, { current }: { current: Fiber }) =>
        visit(current, current.alternate),
      onCommitFiberUnmount() {},
      onPostCommitFiberRoot() {},
    },
  });
};

/** Call it before the page loads. */
export const countDrawnRows = (page: Page) => page.addInitScript(listen);

/** How many rows were drawn since the last call, each counted once. */
export const takeDrawnRows = (page: Page) =>
  page.evaluate(() => {
    const { drawnRows } = window as unknown as { drawnRows: Set<string> };
    const count = drawnRows.size;
    drawnRows.clear();
    return count;
  });
