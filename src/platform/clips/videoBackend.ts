import { createVideoPlayer, type VideoPlayer, type VideoPlayerEvents } from 'expo-video';

import { fileAddress } from '../fileAddress';
import type { ClipStatus, NoteFailure, VideoBackend } from './clipBackend';

/** A player may say that a video is over although it only ran out of data. */
const END_TOLERANCE_S = 0.5;

const NOTHING: ClipStatus = {
  currentTime: 0,
  duration: 0,
  playing: false,
  isBuffering: false,
  isLoaded: false,
  didJustFinish: false,
  error: false,
};

const setUp = (player: VideoPlayer) => {
  player.loop = false;
  player.muted = false;
  player.audioMixingMode = 'doNotMix';
  player.timeUpdateEventInterval = 0.05;
  player.staysActiveInBackground = true;
  player.showNowPlayingNotification = true;
};

const isAtEnd = ({ duration, currentTime }: VideoPlayer) =>
  duration > 0 && currentTime >= duration - END_TOLERANCE_S;

export const createVideoBackend = (note: NoteFailure): VideoBackend<VideoPlayer> => {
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
    status = { ...status, ...changes };
    listener(status);
    status = { ...status, didJustFinish: false, error: false };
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
    on('timeUpdate', ({ currentTime }) =>
      tell({ currentTime, duration: opened.duration > 0 ? opened.duration : status.duration }),
    );
    on('statusChange', ({ status: now }) => {
      if (now === 'error') fail();
      else tell({ isBuffering: now === 'loading', isLoaded: now === 'readyToPlay' });
    });
    on('playToEnd', () => {
      if (isAtEnd(opened)) tell({ didJustFinish: true, playing: false });
    });
  };

  const open = () => {
    if (player) return player;
    player = createVideoPlayer(null);
    setUp(player);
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
