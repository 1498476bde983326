import { withTimeout } from './withTimeout';

/** A line that was cut is back by then, and without one nobody waits much longer. */
const PATIENCE_MS = 5000;

/** For a change that nobody answered: it may have been made. Waits for what tells how things stand now. */
export const recheck = (loading: Promise<unknown>): Promise<unknown> =>
  withTimeout(loading, PATIENCE_MS).catch(() => undefined);
