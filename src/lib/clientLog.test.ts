/*
 * Checks the client log against a stubbed fetch, which records bodies in `sent` and takes its
 * statuses from `answers`, falling back to 200 when that list is empty. With fake timers a test
 * captures events, moves the clock and compares what went out, so the waits between attempts can
 * be checked closely. The last test puts real timers and the real fetch back and sends to a local
 * server.
 */
import {
  captureError,
  captureImageError,
  captureInviteFunnel,
  captureUploadDiag,
  initClientLog,
} from './clientLog';
import { config } from './config';
import { startServer } from '../../server/start';

/** What reached the server. */
let sent: { message: string }[];
let answers: (number | 'no answer')[];
let token: string | null;

const messages = () => sent.map(({ message }) => message);

beforeEach(() => {
  vi.useFakeTimers();
  sent = [];
  answers = [];
  token = 'token';
  vi.stubGlobal('fetch', async (_address: string, request: RequestInit) => {
    // Recorded before the status is chosen, so failed attempts count as well.
    sent.push(JSON.parse(request.body as string));
    const status = answers.shift() ?? 200;
    if (status === 'no answer') throw new TypeError('Failed to fetch');
    return { status };
  });
  // Starting anew also lifts a stop left by an earlier test. The token is read through a function,
  // so a test signs out by setting `token` to null.
  initClientLog(() => token);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  [429, 60_000],
  [503, 5000],
  ['no answer' as const, 5000],
])('after %s the same event goes out again %i ms later', async (answer, delay) => {
  answers = [answer];
  captureError('first', 'test');
  captureError('second', 'test');
  // One millisecond short of the delay nothing is repeated, and `second` waits behind `first`
  // instead of overtaking it.
  await vi.advanceTimersByTimeAsync(delay - 1);
  expect(messages()).toEqual(['first']);
  await vi.advanceTimersByTimeAsync(10);
  expect(messages()).toEqual(['first', 'first', 'second']);
});

test('a refused event is dropped and the next one goes out at once', async () => {
  // Four refusals for the first four events; the fifth gets the default 200. None is tried twice.
  answers = [400, 401, 403, 302];
  for (const text of ['1', '2', '3', '4', '5']) captureError(text);
  await vi.advanceTimersByTimeAsync(10);
  expect(messages()).toEqual(['1', '2', '3', '4', '5']);
});

test('a server without a log is left alone until the next start', async () => {
  answers = [404];
  captureError('first');
  captureError('second');
  await vi.advanceTimersByTimeAsync(10);
  // An event captured after the 404 isn't kept either: the new start below sends just what comes
  // after it.
  captureError('third');
  await vi.advanceTimersByTimeAsync(100_000);
  expect(messages()).toEqual(['first']);
  initClientLog(() => token);
  captureError('first');
  await vi.advanceTimersByTimeAsync(10);
  expect(messages()).toEqual(['first', 'first']);
});

test('while signed out the newest fifty events wait, at most five of a kind', async () => {
  token = null;
  for (let i = 0; i < 6; i++) captureError('again and again');
  await vi.advanceTimersByTimeAsync(20_000);
  expect(sent).toEqual([]);
  // Of the six equal events five are kept, and 46 more make 51. The oldest falls out, leaving four
  // equal ones and 46 numbered: index 3 is the last `again and again`, and `number 0` follows.
  for (let i = 0; i < 46; i++) captureError(`number ${i}`);
  token = 'token';
  await vi.advanceTimersByTimeAsync(10_000);
  expect(messages()).toHaveLength(50);
  expect(messages().slice(3, 6)).toEqual(['again and again', 'number 0', 'number 1']);
});

/**
 * JSON.stringify throws on an object that contains itself.
 */
const cycle: { self?: object } = {};
cycle.self = cycle;

test.each([
  [() => captureError('text'), { level: 'error', area: 'uncaught', message: 'text' }],
  [() => captureError({ code: 5 }, 'push'), { area: 'push', message: '{"code":5}' }],
  [() => captureError(cycle), { message: '[object Object]' }],
  [() => captureUploadDiag({ kind: 'video' }), { level: 'info', message: 'upload-ok:video' }],
  [() => captureUploadDiag({ kind: 'video' }, null), { level: 'error', message: 'null' }],
  [
    () =>
      captureImageError('avatar', 'HTTPS://cdn.x/a.jpg?key=1', 'Not at https://cdn.x/a?key=1 now'),
    {
      area: 'image-load',
      message: 'image-failed:avatar',
      context: {
        surface: 'avatar',
        host: 'cdn.x',
        path: 'HTTPS://cdn.x/a.jpg',
        nativeError: 'Not at https://cdn.x/a now',
      },
    },
  ],
  [() => captureImageError('preview', 'file:///a'), { context: { host: 'file' } }],
  [() => captureImageError('preview', 'a/b.jpg'), { context: { host: 'unknown' } }],
  [() => captureInviteFunnel('share'), { area: 'invite-funnel', message: 'stage:share' }],
])('event %# is sent as %o', async (capture, event) => {
  capture();
  await vi.advanceTimersByTimeAsync(10);
  expect(sent).toMatchObject([{ ...event, appVersion: '1.0.0', platform: 'android' }]);
});

test('an event that cannot be sent holds nothing up', async () => {
  // The cycle is in the event's own data, so its body can't be written; it is dropped and the
  // queue moves on.
  captureUploadDiag({ kind: 'video', cycle });
  captureError('next');
  await vi.advanceTimersByTimeAsync(10);
  expect(messages()).toEqual(['next']);
});

test('the server takes what is sent', async () => {
  // The request and waitFor need real time and the real fetch here; afterEach may undo the stubs a
  // second time without harm.
  vi.useRealTimers();
  vi.unstubAllGlobals();
  const server = await startServer({ quiet: true });
  Object.assign(config, { clientLogUrl: `${server.url}/api/clientLog` });
  token = server.tokenFor(1);
  captureError(new RangeError('too far'), 'test');
  await vi.waitFor(() => expect(server.clientLog).toHaveLength(1));
  expect(server.clientLog[0]).toMatchObject({
    level: 'error',
    area: 'test',
    message: 'too far',
    stack: expect.stringContaining('RangeError'),
  });
  await server.close();
});
