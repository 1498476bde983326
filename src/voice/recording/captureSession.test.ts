// @vitest-environment jsdom
import { chatsActions } from '@/chats/slice';
import { cacheStorage } from '@/lib/storage';
import { selectChatUploads } from '@/media/uploads/selectors';
import { blobAt, keepBlob } from '@/platform/files/blobFiles';
import * as microphone from '@/platform/sound/microphone';
import type { ChatKey } from '@/store/chatKey';
import { endSession } from '@/store/sameSession';
import { createStore } from '@/store/store';

import { useCaptureSession } from './captureSession';
import { aMoment } from '../../../test/aMoment';
import { renderHook } from '../../../test/renderHook';

// The whole microphone module is mocked, so each test supplies the results it needs.
vi.mock('@/platform/sound/microphone');
// A fetch that staging a file may set off fails at once and reaches no network.
vi.stubGlobal('fetch', () => Promise.reject(new Error('let go of')));

/** Two seconds long as soon as it runs; `finish` gives it its file. */
const fakeTake = (begins = Promise.resolve()) => {
  // A real kept blob, so that a test can check through its uri whether the file was discarded.
  const uri = keepBlob(new Blob(['sound']));
  // Does nothing until `stop` has been called, which puts the real resolver in its place.
  // Finishing earlier would leave the take waiting for its file.
  let finish = () => {};
  const stop = () => new Promise<string>((resolve) => (finish = () => resolve(uri)));
  // Good for one recording only: takes get their fakes in the order in which these were made.
  vi.mocked(microphone.recordMicrophone).mockImplementationOnce(async () => {
    await begins;
    return { read: () => ({ elapsedMs: 2000, db: -10 }), stop };
  });
  // The wrapper looks `finish` up when it is called; handing out the variable itself would pass on
  // the empty function.
  return { uri, finish: () => finish() };
};

/**
 * Calling `leave` stands for the composer going away, while the session and its takes live on.
 */
const openChat = async (store: ReturnType<typeof createStore>, key: ChatKey) => {
  const { result } = await renderHook(store, useCaptureSession, key);
  const { takes } = result.current;
  return { takes, leave: takes.show(() => {}) };
};

/**
 * Long enough for promise chains and for the zero timeout after which an unwanted file is
 * discarded.
 */
const settle = () => aMoment(5);

beforeEach(() => {
  vi.mocked(microphone.isMicrophoneAllowed).mockResolvedValue(true);
});

test.each<[string, (store: ReturnType<typeof createStore>) => void, boolean]>([
  ['left', () => {}, true],
  [
    'deleted',
    ({ dispatch }) =>
      void dispatch(chatsActions.removeDialog({ id: 7, type: 'user', origin: 'here' })),
    false,
  ],
  ['closed by a logout', endSession, false],
])('a take whose chat is %s', async (_, happen, isKept) => {
  const store = createStore();
  const { uri, finish } = fakeTake();
  const { takes, leave } = await openChat(store, 'user:7');
  takes.press();
  await settle();
  // The chat's fate is settled while the take still runs, and the file arrives only after the
  // composer has left. So what counts is whether the take is wanted at its end.
  happen(store);
  leave();
  finish();
  await settle();
  const staged = selectChatUploads('user:7')(store.getState());
  expect(staged.map(({ localUri }) => localUri)).toEqual(isKept ? [uri] : []);
  // Reading a discarded file rejects, which becomes null here.
  const file = await blobAt(uri).catch(() => null);
  expect(file !== null).toBe(isKept);
});

// Only a stored "video" changes the mode; anything else leaves the initial "voice".
test.each([
  ['nothing', undefined, 'voice'],
  ['video', 'video', 'video'],
  ['what nobody knows', 'film', 'voice'],
])('the button’s mode with %s stored', async (_, stored, mode) => {
  if (stored) await cacheStorage.set('composer.captureMode', stored);
  const { result } = await renderHook(createStore(), useCaptureSession, 'user:7');
  await settle();
  expect(result.current.takes.get().mode).toBe(mode);
});

test('a mode chosen before the stored one is read stays, and holds in the next chat', async () => {
  // Keeps the first read of the storage open until the test answers it.
  let answer = (_stored: string) => {};
  const reading = new Promise<string>((resolve) => (answer = resolve));
  vi.spyOn(cacheStorage, 'get').mockReturnValueOnce(reading);
  const { result } = await renderHook(createStore(), useCaptureSession, 'user:7');
  // Two toggles lead from voice to video and back, so the late "video" would show if it overrode
  // the choice.
  result.current.toggleMode();
  result.current.toggleMode();
  answer('video');
  await settle();
  expect(result.current.takes.get().mode).toBe('voice');
  // This session reads the real storage, where the second toggle has left "voice".
  const next = await renderHook(createStore(), useCaptureSession, 'user:8');
  expect(next.result.current.takes.get().mode).toBe('voice');
});

test('the next take waits for the last one, even one that only begins, and clips stay silent all the while', async () => {
  const store = createStore();
  const isRecording = () => store.getState().audioPlayback.recording;
  let begin = () => {};
  const first = fakeTake(new Promise((resolve) => (begin = resolve)));
  const one = await openChat(store, 'user:7');
  one.takes.press();
  await settle();
  one.leave();

  const second = fakeTake();
  const other = await openChat(store, 'user:8');
  // The mock's calls add up, so the count starts from here.
  const before = vi.mocked(microphone.recordMicrophone).mock.calls.length;
  other.takes.press();
  await settle();
  expect(microphone.recordMicrophone).toHaveBeenCalledTimes(before);
  // The first take now runs, but its stop still waits for the file, and so must the second take.
  begin();
  await settle();
  expect(microphone.recordMicrophone).toHaveBeenCalledTimes(before);
  first.finish();
  await settle();
  expect(microphone.recordMicrophone).toHaveBeenCalledTimes(before + 1);
  expect(isRecording()).toBe(true);

  // Must come before `finish`, which only works once the take has been stopped.
  other.takes.release('stop');
  second.finish();
  await settle();
  expect(isRecording()).toBe(false);
});
