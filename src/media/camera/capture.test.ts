/*
 * Plays sequences of user and system events against `createCapture` and checks the phase, the
 * files left and what is still switched on. The mocks write into one shared `phone` object, which
 * stands for the device. `open` builds a camera whose answers wait until a named step settles
 * them, so a test can put a close or a second press between any two of them. `run` takes such
 * steps as one comma-separated string and returns the capture for the checks.
 */
import type { CameraHandle } from '@/platform/camera/camera.types';
import { takeTurn } from '@/voice/recording/takeTurn';

import { createCapture } from './capture';

/** What the phone would have to show for it: files, a held screen, a microphone that is on. */
const phone = vi.hoisted(() => ({
  files: new Set<string>(),
  isHeld: false,
  audio: 'playback',
  rolling: 0,
  asked: 0,
}));
// Deletes from the same set the fake camera adds to, so its size tells which files were left
// behind.
vi.mock('@/platform/files/localFiles', () => ({
  discardFile: (uri: string) => phone.files.delete(uri),
}));
// Each setter notes the last wish only; after a recording it has to be `playback` again.
vi.mock('@/voice/audioSession', () => ({
  setRecordAudioMode: async () => void (phone.audio = 'record'),
  setPlaybackAudioMode: async () => void (phone.audio = 'playback'),
}));
vi.mock('./orientationLock', () => ({
  lockToCurrentOrientation: async () => void (phone.isHeld = true),
  releaseOrientationLock: async () => void (phone.isHeld = false),
}));
/**
 * An object, because the mocks below look up `isOver` at each call and `open` replaces it for
 * every new capture.
 */
const reading = vi.hoisted(() => ({ isOver: async () => {} }));
vi.mock('../uploads/transports', () => ({ fileSize: () => reading.isOver().then(() => 5000) }));
vi.mock('../uploads/frames', () => ({
  videoDisplayDims: () => reading.isOver().then(() => ({ width: 720, height: 1280 })),
}));

/**
 * Kept outside the tests so that the cleanup reaches the capture even when an expectation has
 * failed.
 */
let closeLast = () => {};

/** Everything that takes its time ends when a step says so. */
const open = () => {
  const waiting = new Map<string, { resolve: (value?: unknown) => void; reject: () => void }>();
  const until = (name: string) =>
    new Promise<unknown>((resolve, reject) => {
      waiting.set(name, { resolve, reject: () => reject(new Error(name)) });
    });
  // The entry is removed first, so a name can be waited for again. Settling a name nobody waits
  // for does nothing.
  const settle = (name: string, how: 'resolve' | 'reject' = 'resolve') => {
    const held = waiting.get(name);
    waiting.delete(name);
    held?.[how]();
  };
  // The number keeps the two readings of a video apart: with nothing else waiting, the size
  // becomes `reading 0` and the dimensions `reading 1`. Under one name the second would replace
  // the first, which then never ended.
  reading.isOver = async () => void (await until(`reading ${waiting.size}`));

  const camera: CameraHandle = {
    async takePhoto() {
      phone.asked++;
      await until('photo');
      phone.files.add('photo');
      return { uri: 'photo', width: 4000, height: 3000, orientation: 6 };
    },
    // The file exists from the moment the recording begins, so one that is thrown away has to be
    // deleted. `stop` halts the rolling at once, but `finished` waits for a step of its own.
    async record() {
      phone.asked++;
      await until('begin');
      phone.rolling++;
      phone.files.add('video');
      const finished = until('end').then(() => (phone.files.has('video') ? 'video' : undefined));
      return { finished, stop: () => void (phone.rolling = 0) };
    },
  };
  const capture = createCapture(180_000);
  closeLast = capture.close;
  const press = (mode: 'picture' | 'video') => () =>
    capture.pressShutter({
      camera,
      mode,
      // Passed with each press, so a video gets no further than the question until `answered`.
      askForMicrophone: () => until('microphone'),
    });

  const steps = {
    photo: press('picture'),
    video: press('video'),
    'photo taken': () => settle('photo'),
    'photo fails': () => settle('photo', 'reject'),
    answered: () => settle('microphone'),
    begun: () => settle('begin'),
    'begin fails': () => settle('begin', 'reject'),
    // Rolling is reset here as well, for the case where the camera ends without having been told
    // to stop.
    ended: () => {
      phone.rolling = 0;
      settle('end');
    },
    // The file is gone and `finished` rejects, unlike `ended empty`, where it resolves without a
    // uri.
    broken: () => {
      phone.rolling = 0;
      phone.files.delete('video');
      settle('end', 'reject');
    },
    'ended empty': () => {
      phone.files.delete('video');
      settle('end');
    },
    // The names are copied into an array first, since `settle` removes them from the map on the
    // way.
    read: () =>
      [...waiting.keys()].filter((name) => /reading/.test(name)).forEach((n) => settle(n)),
    'three minutes': () => vi.advanceTimersByTimeAsync(180_000),
    leave: capture.leaveApp,
    retake: capture.retake,
    // The receiver does nothing with the file, so one that was handed over still counts as left.
    send: () => capture.handOver(() => {}),
    close: capture.close,
  };
  return { capture, steps };
};

/**
 * The strings are cast to this, so a misspelt step isn't found by the compiler but fails when it
 * is called.
 */
type Step = keyof ReturnType<typeof open>['steps'];

beforeEach(() => {
  vi.useFakeTimers();
  phone.files.clear();
  Object.assign(phone, { isHeld: false, audio: 'playback', rolling: 0, asked: 0 });
});
afterEach(async () => {
  // The next recording waits for it, though not for ever.
  closeLast();
  // As long as `ENDS_MS` in capture.ts. After that a recording whose end was never told gives its
  // turn back, and the next test can record.
  await vi.advanceTimersByTimeAsync(5000);
  vi.useRealTimers();
});

/**
 * Advancing by 0 ms lets pending promise callbacks run, so each step meets the state the one
 * before has led to.
 */
const go = async (steps: ReturnType<typeof open>['steps'], events: string) => {
  for (const step of events.split(', ') as Step[]) {
    await steps[step]();
    await vi.advanceTimersByTimeAsync(0);
  }
};

/** What happens, what the user sees then, and the files that are left. */
const run = async (events: string) => {
  const { capture, steps } = open();
  await go(steps, events);
  return capture;
};

// Events, the phase afterwards, and the number of files left. One file is right in review or after
// sending; in the other endings it has to be deleted. For example, `photo, close, photo taken`
// delivers the photo to a closed camera nobody sent from, so 0 remain.
describe.each<[string, string, number]>([
  ['photo, photo taken', 'review', 1],
  ['photo, photo fails', 'live', 0],
  ['photo, photo, video, photo taken', 'review', 1],
  ['photo, close, photo taken', 'closed', 0],
  ['photo, photo taken, retake', 'live', 0],
  ['photo, photo taken, close', 'closed', 0],
  ['photo, photo taken, send, close', 'closed', 1],
  // Something else has been opened.
  ['photo, send, close, photo taken', 'closed', 1],
  ['video, answered, begun, send, close, ended, read', 'closed', 1],
  ['video, answered, begun, leave, send, close, ended, read', 'closed', 1],

  ['video, answered, begun, video, ended, read', 'review', 1],
  ['video, answered, begun, three minutes, ended, read', 'review', 1],
  ['video, answered, begun, leave, ended, read', 'review', 1],
  // The camera ends it by itself.
  ['video, answered, begun, ended, read', 'review', 1],
  ['video, answered, begun, broken', 'live', 0],
  ['video, answered, begun, video, ended empty', 'live', 0],
  ['video, answered, begin fails', 'live', 0],
  // The system's question takes the app to the background; the user does so later.
  ['video, leave, answered, begun, video, ended, read', 'review', 1],
  ['video, answered, leave, begun, ended', 'live', 0],

  ['video, close, answered', 'closed', 0],
  ['video, answered, close, begun, ended', 'closed', 0],
  ['video, answered, begun, close, ended', 'closed', 0],
  ['video, answered, begun, video, close, ended', 'closed', 0],
  ['video, answered, begun, video, ended, close, read', 'closed', 0],
])('%s', (events, phase, files) => {
  test(`${phase}, ${files} files, and nothing is left on`, async () => {
    const capture = await run(events);
    expect(capture.get().phase).toBe(phase);
    expect(phone).toMatchObject({ isHeld: false, audio: 'playback', rolling: 0 });
    expect(phone.files.size).toBe(files);
    // Neither the clock's interval nor the time limit on the recording's end may be left running.
    expect(vi.getTimerCount()).toBe(0);
  });
});

// With `video, photo` the question is still open, so the phase is busy, the second press is
// ignored and the camera is asked 0 times.
test.each([
  ['video, photo', 0],
  ['video, answered, photo, begun', 1],
  // Stopping, and reading the file, keep the shutter busy, too.
  ['video, answered, begun, video, photo, ended, photo', 1],
])('%s: the camera is asked %i times', async (events, times) => {
  await run(events);
  expect(phone.asked).toBe(times);
});

// No `ended` follows, so the phase stays busy while rolling is already 0: `stop` was called
// without waiting for the file.
test.each(['video', 'leave', 'three minutes'])('a recording stops at once: %s', async (end) => {
  const capture = await run(`video, answered, begun, ${end}`);
  expect([capture.get().phase, phone.rolling]).toEqual(['busy', 0]);
});

// The close falls between asking the camera to record and its answer. The turn may be given back
// only when that late recording has finished, so `next` still waits after `begun`.
test('a recording that begins while the camera closes ends before the next one', async () => {
  const { steps } = open();
  await go(steps, 'video, answered, close');
  // Ends its turn at once, so that it doesn't hold up later recordings.
  const next = vi.fn((endTurn: () => void) => endTurn());
  void takeTurn().then(next);
  await go(steps, 'begun');
  expect(next).not.toHaveBeenCalled();
  await go(steps, 'ended');
  expect(next).toHaveBeenCalled();
});

test('a photo has the size in which it is shown; a video that of a decoded frame', async () => {
  // The fake photo is 4000 by 3000 with orientation 6, a quarter turn, so width and height are
  // swapped.
  expect((await run('photo, photo taken')).get()).toMatchObject({
    media: { kind: 'image', dims: { width: 3000, height: 4000 } },
  });
  expect((await run('video, answered, begun, video, ended, read')).get()).toMatchObject({
    media: { kind: 'video', size: 5000, dims: { width: 720, height: 1280 } },
  });
});

test('the clock shows whole seconds, to the nearest', async () => {
  const capture = await run('video, answered, begun');
  // The times add up: 1400 ms rounds to 1 second, and 100 ms more makes 1500, which rounds to 2.
  const after = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms);
    return capture.get();
  };
  expect(await after(1400)).toEqual({ phase: 'recording', seconds: 1 });
  expect(await after(100)).toEqual({ phase: 'recording', seconds: 2 });
  capture.close();
});
