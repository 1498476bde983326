/** Only files for the browser import this: the packages' own players there start late, or report pauses that nobody made. */
import type { ClipBackend, ClipStatus } from './clipBackend';

const CHANGES = ['play', 'playing', 'pause', 'waiting', 'loadeddata', 'durationchange', 'seeked'];

const statusOf = (element: HTMLMediaElement): ClipStatus => {
  const { currentTime, duration, paused, ended, error, readyState } = element;
  const isOn = !paused && !ended && !error;
  const hasEnough = readyState >= HTMLMediaElement.HAVE_FUTURE_DATA;
  return {
    currentTime,
    duration: Number.isFinite(duration) ? duration : 0,
    playing: isOn && hasEnough,
    isBuffering: isOn && !hasEnough,
    isLoaded: !error && readyState >= HTMLMediaElement.HAVE_CURRENT_DATA,
    didJustFinish: false,
    error: false,
  };
};

/** A media element that reports what it does, and while it plays at every interval. */
export const createElementBackend = <Element extends HTMLMediaElement>(
  create: () => Element,
  intervalMs: number,
) => {
  let element: Element | null = null;
  let listener = (_status: ClipStatus) => {};
  let hasControls = false;
  let timer: ReturnType<typeof setInterval> | undefined;

  const tell = (more?: Partial<ClipStatus>) => {
    if (element) listener({ ...statusOf(element), ...more });
  };

  const follow = ({ type }: Event) => {
    clearInterval(timer);
    if (!element!.paused) timer = setInterval(tell, intervalMs);
    // At the end, a pause is reported first.
    if (type !== 'pause' || !element!.ended) tell();
  };

  // Loading takes back all events of the former source that haven't been delivered yet.
  const open = () => {
    if (element) return element;
    element = create();
    element.preload = 'auto';
    for (const change of CHANGES) element.addEventListener(change, follow);
    element.addEventListener('ended', () => {
      clearInterval(timer);
      tell({ didJustFinish: true });
    });
    element.addEventListener('error', () => {
      clearInterval(timer);
      const isVideo = element instanceof HTMLVideoElement;
      if (element!.hasAttribute('src')) tell({ error: isVideo });
    });
    return element;
  };

  const backend: ClipBackend = {
    load(address) {
      clearInterval(timer);
      const opened = open();
      opened.src = address;
      // The same address alone would change nothing.
      opened.load();
    },
    play() {
      // It is refused when another source comes before it has begun, or without a first tap on the page.
      open()
        .play()
        .catch(() => tell());
    },
    pause: () => element?.pause(),
    seekTo(seconds) {
      if (element) element.currentTime = seconds;
    },
    release: () => element?.pause(),
    end() {
      element?.pause();
      element?.removeAttribute('src');
      element?.load();
      element?.remove();
    },
    setOutsideControls(metadata) {
      if (!element || !navigator.mediaSession) return;
      hasControls = metadata !== null;
      navigator.mediaSession.metadata = metadata && new MediaMetadata(metadata);
    },
    hasOutsideControls: () => hasControls,
    onStatus(next) {
      listener = next;
    },
  };
  return { ...backend, open, tell };
};
