/*
 * Runs the video note recorder against a fake camera, with permissions, microphone and file size
 * mocked and the clock in the tests' hands. A start waits for its camera, so most tests begin it
 * without awaiting, let pending promises settle, and only then show the camera or make it fail.
 * The remembered permission belongs to the recorder's module and is shared by the tests, whose
 * order therefore matters.
 */
import type { CameraHandle, Recording } from '@/platform/camera/camera.types';
import * as cameraPermissions from '@/platform/camera/cameraPermissions';
import { lendCamera } from '@/platform/camera/newestCamera';
import * as microphone from '@/platform/sound/microphone';

import { createVideoNoteRecorder } from './recorder';

vi.mock('@/platform/camera/cameraPermissions');
vi.mock('@/platform/sound/microphone');
vi.mock('@/media/uploads/transports', () => ({ fileSize: async () => 1000 }));

/**
 * Runs what is already due without moving the clock, which brings a start as far as waiting for
 * its camera.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

/** A camera that is there as soon as it is shown, and records until somebody ends it. */
const openRecorder = () => {
  // Replaced on each call of record by the resolver of that recording. The returned end is wrapped
  // in a function so that it calls the current one, not this empty one.
  let end = (_uri?: string) => {};
  const record = vi.fn(async (): Promise<Recording> => {
    const finished = new Promise<string | undefined>((resolve) => (end = resolve));
    return { finished, stop: () => end('file') };
  });
  const recorder = createVideoNoteRecorder();
  const watch = { onElapsed: vi.fn(), onLost: vi.fn() };
  const show = () => recorder.camera.opened({ record } as unknown as CameraHandle);
  return { recorder, camera: recorder.camera, watch, record, show, end: () => end('file') };
};

/**
 * Answers only the checks, not the questions put to the user; a test that gets to those mocks them
 * itself.
 */
const allow = (isAllowed: boolean) => {
  vi.mocked(cameraPermissions.isCameraAllowed).mockResolvedValue(isAllowed);
  vi.mocked(microphone.isMicrophoneAllowed).mockResolvedValue(isAllowed);
};

// Take lengths come from the clock, so it has to stand still between steps for a take to last
// exactly 1500 ms.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

// Comes first, while no permission is remembered yet: once one is, a start no longer checks or
// asks.
test('the camera is asked for before the microphone, and a refusal ends it', async () => {
  const { recorder, camera, watch } = openRecorder();
  allow(false);
  vi.mocked(cameraPermissions.askForCamera).mockResolvedValue(false);
  expect(await recorder.start(watch)).toBe('denied');
  expect(microphone.askForMicrophone).not.toHaveBeenCalled();
  expect(camera.get().phase).toBe('off');

  vi.mocked(cameraPermissions.askForCamera).mockResolvedValue(true);
  vi.mocked(microphone.askForMicrophone).mockResolvedValue(true);
  // A permission granted just now doesn't start a take; the caller has to start again.
  expect(await recorder.start(watch)).toBe('requested');
});

test('a camera that a call has is not waited for', async () => {
  allow(true);
  const { recorder, watch } = openRecorder();
  lendCamera(true);
  expect(await recorder.start(watch)).toBe('denied');
  // Whether the camera is lent is kept outside the recorder, so it is given back or later starts
  // would be denied too.
  lendCamera(false);
});

test('a take: the camera is shown, changes on the way, and is off at the end', async () => {
  allow(true);
  const { recorder, camera, watch, show } = openRecorder();
  const starting = recorder.start(watch);
  await settle();
  expect(camera.get().phase).toBe('opening');
  // Ignored, as nothing is recording yet: the camera stays at the front. The same call during the
  // take does turn it.
  camera.toggleFacing();
  expect(camera.get().facing).toBe('front');
  show();
  expect(await starting).toBe('started');
  await vi.advanceTimersByTimeAsync(1500);
  expect(watch.onElapsed).toHaveBeenLastCalledWith(1500);
  camera.toggleFacing();
  expect(camera.get()).toMatchObject({ phase: 'recording', facing: 'back' });
  const stopping = recorder.stop();
  // Seen without settling, because stop changes the phase before it first waits.
  expect(camera.get().phase).toBe('ending');
  expect(await stopping).toMatchObject({ uri: 'file', durationMs: 1500, name: 'circle-1500.mp4' });
  expect(camera.get().phase).toBe('off');
  // Stop lets go of the running take before it ends the recording, so an end that was asked for
  // isn't taken for a loss.
  expect(watch.onLost).not.toHaveBeenCalled();
});

// In the first case the recording itself goes on until stop ends it; in the second it is over
// already, and its length is counted up to that moment.
test.each<[string, (opened: ReturnType<typeof openRecorder>) => void]>([
  ['the camera fails', ({ camera }) => camera.failed(new Error('taken'))],
  ['something else ends the recording', ({ end }) => end()],
])('a take is lost when %s, and what there is of it is kept', async (_, happen) => {
  allow(true);
  const opened = openRecorder();
  const { recorder, watch, show } = opened;
  const starting = recorder.start(watch);
  await settle();
  show();
  await starting;
  await vi.advanceTimersByTimeAsync(1000);
  happen(opened);
  await settle();
  expect(watch.onLost).toHaveBeenCalledOnce();
  expect(await recorder.stop()).toMatchObject({ durationMs: 1000 });
});

// Each row gives what goes wrong and how the start answers. Only a camera that is merely late,
// after 2000 ms, gives "requested"; the others give "denied".
test.each<[string, (opened: ReturnType<typeof openRecorder>) => unknown, string]>([
  ['never comes', () => vi.advanceTimersByTimeAsync(2000), 'requested'],
  ['isn’t shown any more', ({ camera }) => camera.gone(), 'denied'],
  ['can’t be opened', ({ camera }) => camera.failed(new Error('in use')), 'denied'],
  [
    'is taken away before it records',
    async ({ camera, record, show }) => {
      // The recording never settles, so only the camera's failure can end the wait.
      record.mockReturnValue(new Promise(() => {}));
      show();
      await settle();
      camera.failed(new Error('taken'));
    },
    'denied',
  ],
  [
    'never begins to record',
    async ({ record, show }) => {
      // Here nothing fails either, and the recorder's own limit of 5000 ms has to end it.
      record.mockReturnValue(new Promise(() => {}));
      show();
      await vi.advanceTimersByTimeAsync(5000);
    },
    'denied',
  ],
  [
    'doesn’t record',
    ({ record, show }) => {
      record.mockRejectedValue(new Error('no'));
      show();
    },
    'denied',
  ],
])('a camera that %s is let go of', async (_, happen, outcome) => {
  allow(true);
  const opened = openRecorder();
  const starting = opened.recorder.start(opened.watch);
  await settle();
  await happen(opened);
  expect(await starting).toBe(outcome);
  expect(opened.camera.get().phase).toBe('off');
});
