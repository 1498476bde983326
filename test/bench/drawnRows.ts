import type { Page } from 'playwright-core';

interface Fiber {
  type: unknown;
  flags: number;
  memoizedProps: {
    row?: { key: string };
    msg?: { id: number };
    message?: { id: number };
    item?: { msg?: { id: number } };
  } | null;
  alternate: Fiber | null;
  child: Fiber | null;
  sibling: Fiber | null;
}

/** React tells its developer tools of everything it draws, in the built page too; this listens in their place. */
const listen = () => {
  const PERFORMED_WORK = 1;
  const drawn = new Set<string | number>();
  const visit = (fiber: Fiber, before: Fiber | null) => {
    const { row, msg, message, item } =
      (typeof fiber.type !== 'string' && fiber.memoizedProps) || {};
    const key =
      row?.key ??
      msg?.id ??
      (message && `bubble ${message.id}`) ??
      (item?.msg && `place ${item.msg.id}`);
    if (key && fiber.flags & PERFORMED_WORK) drawn.add(key);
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

/**
 * What was drawn since the last call: the keys of chats and the ids of messages whose rows were, "bubble ID", and
 * "place ID" for what lies around a message.
 */
export const takeDrawnRows = (page: Page) =>
  page.evaluate(() => {
    const { drawnRows } = window as unknown as { drawnRows: Set<string | number> };
    const rows = Array.from(drawnRows);
    drawnRows.clear();
    return rows;
  });
