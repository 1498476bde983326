/*
 * Drives the phone's video backend with a hand-made player, whose loads settle and whose events
 * fire only when a test says so. `open` puts a fresh player into `created`, from which the mocked
 * `expo-video` hands it out, and gathers the told statuses in `told`. A test settles a source
 * through `loads`, in the order of asking, fires events through `hear`, and reads from `log` what
 * reached the player. After settling a source it has to await `settle` before it looks at the
 * outcome.
 */
import type { ClipStatus } from './clipBackend';
import type * as phone from './videoBackend';

/** The package's player, whose sources come when the test says so. */
const createPlayer = () => {
  const hear: Record<string, (event?: object) => void> = {};
  const loads: { resolve(): void; reject(error: Error): void }[] = [];
  const log: string[] = [];
  const player = {
    status: 'readyToPlay',
    duration: 5,
    playing: false,
    timeUpdateEventInterval: 0,
    set currentTime(seconds: number) {
      log.push(`seek ${seconds}`);
    },
    get currentTime() {
      return at;
    },
    addListener: (name: string, listener: () => void) => void (hear[name] = listener),
    replaceAsync: () =>
      new Promise<void>((resolve, reject) => void loads.push({ resolve, reject })),
    play: () => void log.push('play'),
    pause: () => void log.push('pause'),
  };
  let at = 0;
  return { player, hear, loads, log, moveTo: (seconds: number) => void (at = seconds) };
};
let created: ReturnType<typeof createPlayer>;
vi.mock('expo-video', () => ({ createVideoPlayer: () => created.player }));

/**
 * A timer fires after the promise callbacks already queued, so the backend has gone on from
 * `replaceAsync` by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

const open = async () => {
  created = createPlayer();
  // The phone's half: by its bare name a test gets the browser's.
  const { createVideoBackend } = await vi.importActual<typeof phone>('./videoBackend.ts');
  const backend = createVideoBackend(() => {});
  const told: ClipStatus[] = [];
  backend.onStatus((status) => void told.push(status));
  return { ...created, backend, told };
};

test('what is asked of a source before it is there follows when it comes', async () => {
  const { backend, loads, log, told } = await open();
  backend.load('a', { title: '' });
  backend.seekTo(1);
  backend.seekTo(2);
  backend.play();
  backend.pause();
  backend.play();
  // Only the pause goes straight to the player. Seeks and plays wait for the source, and the pause
  // also cancels the first wish to play.
  expect(log).toEqual(['pause']);
  loads[0].resolve();
  await settle();
  // One slot holds the awaited position, so 2 has replaced 1; the seek comes before the play.
  expect(log).toEqual(['pause', 'seek 2', 'play']);
  expect(told.at(-1)).toMatchObject({ isLoaded: true, isBuffering: false, duration: 5 });
});

test('nothing is told of a source that was replaced or let go', async () => {
  const { backend, loads, log, told, hear } = await open();
  backend.load('a', { title: '' });
  backend.load('b', { title: '' });
  backend.play();
  const before = told.length;
  // The first load has number 1 and the second has raised the count to 2, so this late failure is
  // dropped without a word.
  loads[0].reject(new Error('a'));
  hear.playingChange({ isPlaying: true });
  hear.statusChange({ status: 'error' });
  hear.playToEnd();
  await settle();
  expect(told).toHaveLength(before);
  backend.release();
  // Letting go has raised the count to 3 and cleared the wish to play, so the answer to load 2
  // starts nothing.
  loads[1].resolve();
  await settle();
  expect(log).toEqual([]);
  expect(told.at(-1)).toMatchObject({ playing: false, isLoaded: false, isBuffering: false });
});

test('an end counts only near the end, and is told once, like a failure', async () => {
  const { backend, loads, told, hear, moveTo } = await open();
  backend.onStatus((status) => {
    told.push(status);
    // Seeking tells a status from inside the listener. It would report the end again if the
    // backend stored that flag before telling.
    if (status.didJustFinish) backend.seekTo(0);
  });
  backend.load('a', { title: '' });
  loads[0].resolve();
  await settle();
  const count = (name: 'didJustFinish' | 'error') => told.filter((status) => status[name]).length;
  // With a duration of 5 and a tolerance of 0.5, the end begins at 4.5: 4.4 falls short, 4.5
  // counts.
  moveTo(4.4);
  hear.playToEnd();
  expect(count('didJustFinish')).toBe(0);
  moveTo(4.5);
  hear.playToEnd();
  hear.timeUpdate({ currentTime: 0 });
  expect(count('didJustFinish')).toBe(1);
  hear.statusChange({ status: 'error' });
  hear.timeUpdate({ currentTime: 0 });
  expect(count('error')).toBe(1);
});

test('the player’s clock runs only while it plays', async () => {
  const { player, backend, loads, hear } = await open();
  backend.load('a', { title: '' });
  loads[0].resolve();
  await settle();
  hear.playingChange({ isPlaying: true });
  expect(player.timeUpdateEventInterval).toBeGreaterThan(0);
  hear.playingChange({ isPlaying: false });
  expect(player.timeUpdateEventInterval).toBe(0);
});
