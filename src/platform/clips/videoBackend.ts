import { createVideoPlayer, type VideoPlayer, type VideoPlayerEvents } from 'expo-video';

import type { ClipStatus, NoteFailure, VideoBackend } from './clipBackend';
import { fileAddress } from '../files/fileAddress';

/** A player may say that a video is over although it only ran out of data. */
const END_TOLERANCE_S = 0.5;

const REPORT_S = 0.05;

const NOTHING: ClipStatus = {
  currentTime: 0,
  duration: 0,
  playing: false,
  isBuffering: false,
  isLoaded: false,
  didJustFinish: false,
  error: false,
};

const setUp = (player: VideoPlayer, isForReview: boolean) => {
  player.loop = false;
  player.muted = false;
  // Silences other apps as long as it sounds. "doNotMix" would never give the sound back to them.
  player.audioMixingMode = 'auto';
  player.staysActiveInBackground = !isForReview;
  player.showNowPlayingNotification = !isForReview;
};

const isAtEnd = ({ duration, currentTime }: VideoPlayer) =>
  duration > 0 && currentTime >= duration - END_TOLERANCE_S;

/** `isForReview`: it plays what was just recorded, only while that is on the screen. */
export const createVideoBackend = (
  note: NoteFailure,
  isForReview = false,
): VideoBackend<VideoPlayer> => {
  let player: VideoPlayer | null = null;
  let listener = (_status: ClipStatus) => {};
  let status = NOTHING;
  /** Grows with every load and release, whose answers may come late. */
  let generation = 0;
  let isReady = false;
  /** Wishes for a source that isn't there yet. */
  let playsThen = false;
  let seeksThen: number | null = null;
  const playerListeners = new Set<() => void>();

  const tell = (changes: Partial<ClipStatus>) => {
    const now = { ...status, ...changes };
    // Its clock would go on for as long as the app lives.
    if (player && now.playing !== status.playing) {
      player.timeUpdateEventInterval = now.playing ? REPORT_S : 0;
    }
    // Whoever hears of it may ask for something that is told at once.
    status = { ...now, didJustFinish: false, error: false };
    listener(now);
  };

  const attempt = (tag: string, step: () => void) => {
    try {
      step();
    } catch (error) {
      note(`videoBackend.${tag}`, error);
    }
  };

  const fail = () => {
    playsThen = false;
    tell({ error: true, playing: false, isBuffering: false });
  };

  const follow = (opened: VideoPlayer) => {
    const on = <Name extends keyof VideoPlayerEvents>(
      name: Name,
      handle: (event: Parameters<VideoPlayerEvents[Name]>[0]) => void,
    ) =>
      opened.addListener(name, ((event: never) => {
        // Until the source is there, this is about the former one.
        if (isReady) handle(event);
      }) as VideoPlayerEvents[Name]);

    on('playingChange', ({ isPlaying }) => tell({ playing: isPlaying }));
    const duration = () => (opened.duration > 0 ? opened.duration : status.duration);
    on('timeUpdate', ({ currentTime }) => tell({ currentTime, duration: duration() }));
    on('statusChange', ({ status: now }) => {
      if (now === 'error') return fail();
      const isLoaded = now === 'readyToPlay';
      tell({ isBuffering: now === 'loading', isLoaded, duration: duration() });
    });
    on('playToEnd', () => {
      if (isAtEnd(opened)) tell({ didJustFinish: true, playing: false });
    });
  };

  const open = () => {
    if (player) return player;
    player = createVideoPlayer(null);
    setUp(player, isForReview);
    follow(player);
    playerListeners.forEach((hear) => hear());
    return player;
  };

  const forget = () => {
    isReady = false;
    playsThen = false;
    seeksThen = null;
    return ++generation;
  };

  const seek = (seconds: number) =>
    attempt('seek', () => {
      open().currentTime = seconds;
      tell({ currentTime: seconds });
    });

  const begin = () => {
    const { status: now, duration, playing } = open();
    isReady = true;
    if (now === 'error') return fail();
    tell({
      playing,
      isLoaded: now === 'readyToPlay',
      isBuffering: now === 'loading',
      duration: duration > 0 ? duration : 0,
    });
    if (seeksThen !== null) seek(seeksThen);
    seeksThen = null;
    if (playsThen) open().play();
    playsThen = false;
  };

  return {
    async load(address, metadata) {
      const opened = open();
      const own = forget();
      tell({ ...NOTHING, isBuffering: true });
      try {
        await opened.replaceAsync({ uri: fileAddress(address), metadata });
      } catch (error) {
        if (own !== generation) return;
        note('videoBackend.load', error);
        return fail();
      }
      if (own === generation) begin();
    },
    play() {
      const opened = open();
      if (isReady) opened.play();
      else playsThen = true;
    },
    pause() {
      playsThen = false;
      attempt('pause', () => player?.pause());
    },
    seekTo(seconds) {
      if (isReady) seek(seconds);
      else seeksThen = seconds;
    },
    release() {
      forget();
      player?.replaceAsync(null).catch((error) => note('videoBackend.release', error));
      tell({ playing: false, isLoaded: false, isBuffering: false, currentTime: 0 });
    },
    end() {
      forget();
      player?.release();
      player = null;
    },
    // The player shows a notification of its own.
    setOutsideControls() {},
    hasOutsideControls: () => isReady,
    onStatus(next) {
      listener = next;
    },
    player: open,
    onPlayerChange(hear) {
      playerListeners.add(hear);
      return () => void playerListeners.delete(hear);
    },
  };
};
