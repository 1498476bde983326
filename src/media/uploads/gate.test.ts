/*
 * Checks who gets a place in the gate and when, with a clock that the test moves by hand.
 * `crowded` fills all 4 places under one key, so a later request has to queue until `leave` or the
 * timeout frees a place.
 */
import { createUploadGate } from './gate';

const MAX = 4;
const STALE_MS = 600_000;

const crowded = async () => {
  let now = 0;
  const gate = createUploadGate({ max: MAX, staleAfterMs: STALE_MS, now: () => now });
  const leaves = await Promise.all(Array.from({ length: MAX }, () => gate.acquire('first')));
  const served: string[] = [];
  const ask = (key: string) => void gate.acquire(key).then(() => served.push(key));
  return {
    gate,
    ask,
    pass: (ms: number) => (now += ms),
    /** Who got in after the n-th of those inside has left. */
    async leave(n: number) {
      leaves[n]();
      // Promise callbacks run before this resolves, so `served` is complete when it is read.
      await new Promise(setImmediate);
      return served.splice(0);
    },
  };
};

test('those who wait take turns by chat', async () => {
  const { ask, leave } = await crowded();
  ['A', 'A', 'A', 'B', 'C', 'B'].forEach(ask);
  expect(await leave(0)).toEqual(['A']);
  // Leaving a second time frees nothing.
  expect(await leave(0)).toEqual([]);
  expect(await leave(1)).toEqual(['B']);
  expect(await leave(2)).toEqual(['C']);
  // Each admission moved its key to the end: A, B, C, then A again.
  expect(await leave(3)).toEqual(['A']);
});

test('an upload that never ends loses its place', async () => {
  const { gate, ask, leave, pass } = await crowded();
  ask('waiting');
  pass(STALE_MS);
  const leaveNew = await gate.acquire('new');
  // Holder 0 went stale when 'new' came in, so its late leave admits nobody.
  expect(await leave(0)).toEqual([]);
  leaveNew();
  expect(await leave(1)).toEqual(['waiting']);
});
