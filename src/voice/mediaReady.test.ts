/*
 * Checks the readiness probe and the waiting loop against a fetch that stays open until a test
 * settles it through answers, so replies can come late or out of order. The module's cache
 * outlives a test and is cleared before each one, with the recorded calls and the open answers.
 * The last test swaps in a fetch that replies at once.
 */
import { awaitMediaReady, clearMediaReadyCache, probeMediaReady } from './mediaReady';

const answers: ((response: Response | Error) => void)[] = [];
const fetched = vi
  .spyOn(globalThis, 'fetch')
  .mockImplementation(
    () =>
      new Promise((resolve, reject) =>
        answers.push((answer) => (answer instanceof Error ? reject(answer) : resolve(answer))),
      ),
  );
beforeEach(() => {
  clearMediaReadyCache();
  fetched.mockClear();
  answers.length = 0;
});

const response = (status: number, length?: string) =>
  new Response(null, { status, headers: length === undefined ? {} : { 'Content-Length': length } });

test.each<[string, Response | Error, boolean]>([
  ['there', response(200, '5000'), true],
  ['there, of unknown length', response(200), true],
  ['still empty', response(200, '0'), false],
  ['of a length that makes no sense', response(200, 'many'), false],
  ['being made', response(204, '5000'), false],
  ['missing', response(404, '5000'), false],
  ['out of reach', new Error('offline'), false],
])('a recording that is %s', async (_, answer, isReady) => {
  // The second call finds the first still running and gets its promise, so one request and one
  // answer serve both.
  const probes = [probeMediaReady('a.mp4'), probeMediaReady('a.mp4')];
  expect(fetched.mock.calls).toEqual([['a.mp4', { method: 'HEAD' }]]);
  answers.pop()?.(answer);
  expect(await Promise.all(probes)).toEqual([isReady, isReady]);

  // Only a yes is remembered.
  void probeMediaReady('a.mp4');
  expect(fetched).toHaveBeenCalledTimes(isReady ? 1 : 2);
});

test('an answer that comes after a logout counts for nobody', async () => {
  const old = probeMediaReady('a.mp4');
  clearMediaReadyCache();
  const present = probeMediaReady('a.mp4');
  // The map holds the newer promise by now, so this late yes reaches its own caller but isn't
  // remembered.
  answers[0](response(200));
  expect(await old).toBe(true);
  expect(probeMediaReady('a.mp4')).toBe(present);
  answers[1](response(404));
  expect(await present).toBe(false);
});

test('a server that keeps silent isn’t waited for, and is asked anew', async () => {
  vi.useFakeTimers();
  const probe = probeMediaReady('a.mp4');
  // Just the time that a request may take. Running out of it counts as a no, which leaves the
  // address free to be asked again.
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await probe).toBe(false);
  void probeMediaReady('a.mp4');
  expect(fetched).toHaveBeenCalledTimes(2);
  vi.useRealTimers();
});

test('a recording that doesn’t get ready is given up after two minutes', async () => {
  vi.useFakeTimers();
  const start = Date.now();
  const asked: number[] = [];
  fetched.mockImplementation(async () => {
    asked.push((Date.now() - start) / 1000);
    return response(404);
  });
  const onEnd = vi.fn();
  const onEndOfStopped = vi.fn();
  awaitMediaReady('a.mp4', onEnd);
  const stop = awaitMediaReady('b.mp4', onEndOfStopped);
  stop();
  await vi.advanceTimersByTimeAsync(200_000);
  // Both ask at 0; then pauses of 1, 2, 4 and 8 s lead to 15, and seven of 15 s to 120.
  expect(asked).toEqual([0, 0, 1, 3, 7, 15, 30, 45, 60, 75, 90, 105, 120]);
  expect(onEnd.mock.calls).toEqual([[false]]);
  expect(onEndOfStopped).not.toHaveBeenCalled();
  vi.useRealTimers();
});
