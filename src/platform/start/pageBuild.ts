/** The phone has its code in one piece: nothing is loaded later, and nothing replaced while it runs. */
export const hasAllCode = true;

export const reloadIfReplaced = async () => {};

export const untilOnline = (limitMs: number) =>
  new Promise<void>((resolve) => setTimeout(resolve, limitMs));
