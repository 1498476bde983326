/*
 * Imitates a clip player with timers and no media. An interval moves the position on while the
 * clip is on and loaded, and each status reaches the listener after a lag. `load` and `release`
 * raise a generation number, so loads and reports of an earlier source are dropped when their
 * timers fire. The interval runs until the outer `end` is called.
 */
import type { ClipBackend, ClipStatus } from '@/platform/clips/clipBackend';

const LOAD_MS = 100;
const SLOW_LOAD_MS = 5000;
const REPORT_MS = 250;
const LENGTH_S = 2;

/** What the phone's player does with a file: it never comes, breaks off in the middle, or takes its time. */
export type FileFate = 'missing' | 'broken' | 'slow';

/** For tests: behaves like the phone's players, whose reports come late. */
export const createFakeClipBackend = (
  fateOf: (uri: string) => FileFate | undefined,
  lagMs = () => 10,
) => {
  let listener = (_status: ClipStatus) => {};
  let source = '';
  let generation = 0;
  let isOn = false;
  let isLoaded = false;
  let currentTime = 0;
  let hasControls = false;

  const isSounding = () => isOn && isLoaded && currentTime < LENGTH_S;
  // The status is a snapshot of this moment, but the listener is looked up only on delivery, so it
  // may hear of a state that has since changed.
  const tell = (more: Partial<ClipStatus> = {}) => {
    const own = generation;
    const status = {
      currentTime,
      duration: isLoaded ? LENGTH_S : 0,
      playing: isSounding(),
      isBuffering: isOn && !isLoaded && fateOf(source) !== 'missing',
      isLoaded,
      didJustFinish: false,
      error: false,
      ...more,
    };
    setTimeout(() => own === generation && listener(status), lagMs());
  };

  // With steps of 0.25 s, a clip of 2 s finishes on the eighth tick. A broken one stops being
  // loaded on the fourth, at 1 s, and then reports buffering with a duration of 0.
  const goOn = () => {
    if (!isSounding()) return;
    currentTime += REPORT_MS / 1000;
    if (currentTime >= 1 && fateOf(source) === 'broken') isLoaded = false;
    tell(currentTime >= LENGTH_S ? { didJustFinish: true, playing: false } : {});
  };
  const timer = setInterval(goOn, REPORT_MS);

  const backend: ClipBackend = {
    load(uri) {
      const own = ++generation;
      source = uri;
      isLoaded = false;
      currentTime = 0;
      if (fateOf(uri) === 'missing') return;
      setTimeout(
        () => {
          if (own !== generation) return;
          isLoaded = true;
          tell();
        },
        fateOf(uri) === 'slow' ? SLOW_LOAD_MS : LOAD_MS,
      );
    },
    play() {
      isOn = true;
      tell();
    },
    pause() {
      isOn = false;
      tell();
    },
    seekTo(seconds) {
      currentTime = seconds;
      tell();
    },
    release() {
      generation += 1;
      isOn = false;
      isLoaded = false;
    },
    end: () => backend.release(),
    setOutsideControls(metadata) {
      hasControls = metadata !== null;
    },
    hasOutsideControls: () => hasControls,
    onStatus(next) {
      listener = next;
    },
  };
  return {
    ...backend,
    getSound: () => (isSounding() ? source : null),
    // Takes the place of the spread `end`, which only releases the source and leaves the interval
    // running.
    end: () => clearInterval(timer),
  };
};
