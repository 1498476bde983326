import type * as phone from './audioBackend';
import type { ClipStatus } from './clipBackend';

let hear: (status: object) => void;
/** Reports and answers reach the app in the order in which the package sends them. */
const seeks: (() => void)[] = [];
const player = {
  currentStatus: { currentTime: 0, playing: true, isBuffering: true, isLoaded: false },
  addListener: (_name: string, listener: typeof hear) => void (hear = listener),
  replace() {},
  seekTo: () => new Promise<void>((resolve) => void seeks.push(resolve)),
};
vi.mock('expo-audio', () => ({ createAudioPlayer: () => player }));

test('a clip that follows in the background is heard of, its predecessor no longer', async () => {
  vi.useFakeTimers();
  // The phone's half: by its bare name a test gets the browser's.
  const { createAudioBackend } = await vi.importActual<typeof phone>('./audioBackend.ts');
  const backend = createAudioBackend(() => {});
  const told: Partial<ClipStatus>[] = [];
  backend.onStatus((status) => void told.push(status));
  backend.load('a', { title: '' });
  backend.load('b', { title: '' });
  hear({ didJustFinish: true });
  seeks[0]();
  await Promise.resolve();
  expect(told).toEqual([]);
  seeks[1]();
  // No timer runs there.
  await new Promise(process.nextTick);
  hear({ playing: true, isBuffering: false, isLoaded: true });
  vi.useRealTimers();
  expect(told).toMatchObject([
    { playing: false, isBuffering: true },
    { playing: true, isLoaded: true },
  ]);
});
