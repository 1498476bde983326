/**
 * Tests wait for what they look at. These limits only end what hangs: one wait, and a whole test. `script/test` is
 * patient, for a busy machine may be slow; whoever runs a few tests hears of a failure sooner.
 */
export const WAIT_MS = process.env.PATIENT ? 240_000 : 60_000;
export const TEST_MS = 4 * WAIT_MS;
