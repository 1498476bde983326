import { clearMediaReadyCache, probeMediaReady } from './mediaReady';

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
  answers[0](response(200));
  expect(await old).toBe(true);
  expect(probeMediaReady('a.mp4')).toBe(present);
  answers[1](response(404));
  expect(await present).toBe(false);
});
