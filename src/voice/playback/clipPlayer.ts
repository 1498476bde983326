import type { UnknownAction } from '@reduxjs/toolkit';

import { warnBg } from '@/lib/warnBg';
import type { ClipBackend, ClipMetadata, ClipStatus } from '@/platform/clips/clipBackend';
import type { AppStore } from '@/store/types';

import { type Clip, type ClipPhase, isNowPlayingClip } from './clip';
import { createClipTime } from './clipTime';
import { createTimer } from './createTimer';
import { selectNextClip, selectNowPlayingAuthor } from './selectors';
import { audioPlaybackActions as actions } from './slice';

const WATCH_MS = 700;
/** A video note may still be made ready by the server. */
const VIDEO_LOAD_MS = 30_000;
/** Twice as many after each recovery, which a slow connection wouldn't survive otherwise. */
const BUFFERING_WAITS = 4;
const RECOVERIES = 2;
/** The system pauses a clip for moments at times. */
const OUTSIDE_PAUSE_MS = 300;
/** A report that a clip plays may be older than the player's own pause. */
const STALE_REPORT_MS = 750;
/** A video note that grew while it played shrinks back before the next clip starts. */
export const SHRINK_SETTLE_MS = 320;

const TITLES = { audio: 'Голосовое сообщение', videoNote: 'Видеосообщение' };

/** A clip from when the player takes it until it takes another one or none. */
export interface HeldClip {
  /** A copy takes its place when its message gets an id. */
  clip: Clip;
  /** The last report about it. */
  status: ClipStatus | null;
  /** How often its source was loaded again since the user started it. */
  recoveries: number;
  /** Where it was loaded again. */
  resumePoint: number;
  isGivenUp: boolean;
}

interface ClipPlayerPorts<Video extends ClipBackend> {
  /** Each is created when it is first needed, and kept. */
  createAudio(): ClipBackend;
  createVideo(): Video;
  /** Both settle when the phone's sound is set up for playing, and never fail. Nothing: it is already. */
  prepareSound(): Promise<unknown> | undefined;
  recoverSound(): Promise<unknown>;
  /** Timers stand still while the app isn't. */
  isInView(): boolean;
}

const isReady = (status: ClipStatus | null) =>
  status !== null && status.isLoaded && !status.isBuffering;

/** Its file is missing or broken, or there is no connection: no more will come of it. */
const hasFailed = (status: ClipStatus | null) =>
  status !== null && !status.isLoaded && !status.isBuffering;

const attempt = (tag: string, step: () => void) => {
  try {
    step();
    return true;
  } catch (error) {
    warnBg(`clipPlayer.${tag}`, error);
    return false;
  }
};

/**
 * Plays voice messages and video notes, one at a time for the whole app. Flags change before anything is
 * dispatched: whoever follows the store may call back at once.
 */
export const createClipPlayer = <Video extends ClipBackend>(ports: ClipPlayerPorts<Video>) => {
  const time = createClipTime();
  const watchdog = createTimer();
  const hop = createTimer();
  const outsidePause = createTimer();

  let store: AppStore | null = null;
  let audio: ClipBackend | undefined;
  let video: Video | undefined;
  let held: HeldClip | null = null;

  /** The held clip shall sound. */
  let isOn = false;
  /** And it has been heard since then. */
  let hasStarted = false;
  /** Who may let it go on, other than the user. */
  let pausedBy: 'recording' | 'outside' | null = null;
  /** When the player itself last silenced a clip, whatever the phone's clock is set to. */
  let silencedAt = -Infinity;
  /** Grows whenever the player wants something else: a step that had to wait gives way then. */
  let wish = 0;
  let bufferingWaits = 0;
  let loadWaitMs = 0;

  const playback = () => store?.getState().audioPlayback;
  const isRecording = () => playback()?.recording === true;
  const dispatch = (action: UnknownAction) => void store?.dispatch(action);

  const setPhase = (phase: ClipPhase) => {
    if (playback()?.nowPlaying?.phase !== phase) dispatch(actions.voicePhase(phase));
  };
  const claimSlot = ({ clip: { uri } }: HeldClip) => {
    if (playback()?.playingUri !== uri) dispatch(actions.setPlaying(uri));
  };
  const releaseSlot = ({ clip: { uri } }: HeldClip) => {
    if (playback()?.playingUri === uri) dispatch(actions.setPlaying(null));
  };

  /** One without a clip is silent: the system's controls may outlive it. */
  const follow = <Backend extends ClipBackend>(kind: Clip['kind'], backend: Backend) => {
    backend.onStatus((status) => {
      if (held?.clip.kind === kind) takeStatus(held, status);
      else if (status.playing) attempt('stray', () => backend.pause());
    });
    return backend;
  };
  const videoBackend = () => (video ??= follow('videoNote', ports.createVideo()));
  const backendOf = ({ clip }: HeldClip) =>
    clip.kind === 'audio' ? (audio ??= follow('audio', ports.createAudio())) : videoBackend();

  const metadataOf = ({ clip: { kind } }: HeldClip): ClipMetadata => {
    const nowPlaying = playback()?.nowPlaying;
    const title = TITLES[kind];
    if (!store || !nowPlaying) return { title };
    return { title, artist: selectNowPlayingAuthor(store.getState(), nowPlaying) };
  };

  const placeOf = ({ status, resumePoint }: HeldClip) =>
    Math.max(status?.currentTime ?? 0, resumePoint);

  /** Whatever was going on with the held clip is over. */
  const rest = () => {
    wish += 1;
    isOn = false;
    hasStarted = false;
    pausedBy = null;
    for (const timer of [watchdog, hop, outsidePause]) timer.clear();
  };

  const silence = (own: HeldClip, tag: string) => {
    silencedAt = performance.now();
    return attempt(tag, () => backendOf(own).pause());
  };

  /** Takes another clip. The one before it goes on until its source is replaced. */
  const load = (clip: Clip) => {
    const former = held;
    const own = { clip, status: null, recoveries: 0, resumePoint: 0, isGivenUp: false };
    rest();
    held = own;
    time.reset();
    if (former && former.clip.kind !== clip.kind) letGo(former);
    dispatch(actions.voiceLoaded(clip));
    if (held === own) loadSource(own, 0);
  };

  const letGo = (former: HeldClip) => {
    silence(former, 'stop');
    attempt('stop', () => {
      const backend = backendOf(former);
      backend.setOutsideControls(null);
      if (former.clip.kind === 'videoNote') backend.release();
    });
  };

  const loadSource = (own: HeldClip, place: number) => {
    own.status = null;
    own.resumePoint = place;
    attempt('load', () => {
      const backend = backendOf(own);
      backend.load(own.clip.uri, metadataOf(own));
      if (place > 0) backend.seekTo(place);
    });
  };

  const start = () => {
    const own = held;
    if (!own) return;
    rest();
    const wished = wish;
    isOn = true;
    bufferingWaits = 0;
    loadWaitMs = 0;
    if (own.isGivenUp) {
      own.isGivenUp = false;
      own.recoveries = 0;
      loadSource(own, placeOf(own));
    }
    const preparing = ports.prepareSound();
    // Without a wait it sounds before anything is drawn.
    const hasBegun = !preparing && begin(own, 'play');
    claimSlot(own);
    if (wished === wish && !hasStarted) setPhase('loading');
    if (!hasBegun) void beginLater(own, wished, preparing);
  };

  const begin = (own: HeldClip, tag: string) =>
    attempt(tag, () => {
      const backend = backendOf(own);
      backend.play();
      watch(own);
      backend.setOutsideControls(metadataOf(own));
    });

  const beginLater = async (own: HeldClip, wished: number, preparing?: Promise<unknown>) => {
    await preparing;
    if (wished !== wish || (preparing && begin(own, 'play'))) return;
    watchdog.clear();
    await ports.recoverSound();
    if (wished !== wish || begin(own, 'play.retry')) return;
    giveUp(own);
  };

  const pause = () => {
    const own = held;
    if (!own) return;
    rest();
    silence(own, 'pause');
    releaseSlot(own);
    setPhase('paused');
  };

  const giveUp = (own: HeldClip) => {
    own.isGivenUp = true;
    pause();
  };

  const stop = () => {
    const own = held;
    if (!own) return;
    rest();
    held = null;
    letGo(own);
    releaseSlot(own);
    time.reset();
    dispatch(actions.voiceCleared());
  };

  const fail = ({ clip: { uri } }: HeldClip) => {
    stop();
    dispatch(actions.clipFailed(uri));
  };

  const nextClip = ({ clip: { chatKey, messageId = 0 } }: HeldClip) =>
    store && chatKey && messageId > 0 ? selectNextClip(chatKey, messageId)(store.getState()) : null;

  const goOn = (own: HeldClip) => {
    const next = isRecording() ? null : nextClip(own);
    if (!next) return stop();
    load(next);
    start();
  };

  const rewind = (own: HeldClip) => {
    own.status = null;
    own.resumePoint = 0;
    silence(own, 'finish');
    attempt('finish', () => backendOf(own).seekTo(0));
  };

  const finish = (own: HeldClip) => {
    rest();
    rewind(own);
    const shrinks = own.clip.kind === 'videoNote' && ports.isInView();
    if (!shrinks || !nextClip(own)) return goOn(own);
    releaseSlot(own);
    setPhase('ended');
    hop.set(SHRINK_SETTLE_MS, () => goOn(own));
  };

  const takeStatus = (own: HeldClip, status: ClipStatus) => {
    own.status = status;
    time.report(status);
    if (status.error) {
      if (isOn || playback()?.nowPlaying?.phase === 'loading') fail(own);
    } else if (status.didJustFinish) {
      // It may end while it is being paused. The next start is from its beginning then.
      if (isOn) finish(own);
      else rewind(own);
    } else if (status.playing) {
      takeSound(own);
    } else if (isOn && hasStarted) {
      takeSilence(own, status);
    }
  };

  /** Somebody pressed play on the lock screen or a headset. */
  const isResumedOutside = (own: HeldClip) =>
    pausedBy !== 'recording' &&
    performance.now() - silencedAt > STALE_REPORT_MS &&
    (pausedBy === 'outside' || backendOf(own).hasOutsideControls());

  const takeSound = (own: HeldClip) => {
    outsidePause.clear();
    // It would be heard in the recording.
    if (isRecording()) return void silence(own, 'recordingPause');
    if (!isOn) {
      if (!isResumedOutside(own)) return;
      rest();
      isOn = true;
      claimSlot(own);
    }
    hasStarted = true;
    setPhase('playing');
  };

  const takeSilence = (own: HeldClip, status: ClipStatus) => {
    if (isReady(status)) {
      if (!outsidePause.isPending()) {
        outsidePause.set(OUTSIDE_PAUSE_MS, () => adoptPause(own));
      }
      return;
    }
    // It ran out of data, or its source broke off: from here on this is like a start.
    outsidePause.clear();
    hasStarted = false;
    bufferingWaits = 0;
    loadWaitMs = 0;
    watch(own);
  };

  const adoptPause = (own: HeldClip) => {
    rest();
    pausedBy = 'outside';
    releaseSlot(own);
    setPhase('paused');
  };

  /** Sees to it that the clip is heard, or that the user learns that it can't be. */
  const watch = (own: HeldClip) => {
    const place = placeOf(own);
    watchdog.set(WATCH_MS, () => check(own, place));
  };

  const check = (own: HeldClip, place: number) => {
    const { clip, status } = own;
    if (hasStarted) return;
    if (isReady(status) && status!.currentTime > place) return takeSound(own);
    setPhase('loading');
    if (clip.kind === 'videoNote' && !status?.isLoaded) {
      loadWaitMs += WATCH_MS;
      if (loadWaitMs < VIDEO_LOAD_MS) return watch(own);
      warnBg('clipPlayer.loadTimeout', { uri: clip.uri });
      return fail(own);
    }
    if (hasFailed(status)) {
      // Once more is enough: the user shall know soon.
      if (own.recoveries > 0) return giveUp(own);
    } else if (!isReady(status) && bufferingWaits < BUFFERING_WAITS * 2 ** own.recoveries) {
      bufferingWaits += 1;
      return watch(own);
    }
    warnBg('voicePlay.zombie', { uri: clip.uri });
    void recover(own, place, wish);
  };

  const recover = async (own: HeldClip, place: number, wished: number) => {
    await ports.recoverSound();
    if (wished !== wish) return;
    if (own.recoveries >= RECOVERIES) return giveUp(own);
    own.recoveries += 1;
    loadSource(own, place);
    start();
  };

  /** Also what is about to follow. Whether there was anything. */
  const pauseHeldClip = () => {
    const wasOn = isOn || hop.isPending();
    if (wasOn) pause();
    return wasOn;
  };
  const toggleHeldClip = () => {
    if (!held || !store || isRecording()) return;
    if (!pauseHeldClip()) start();
  };

  const isHeld = ({ kind, uri, chatKey, messageId }: Clip) =>
    held !== null && isNowPlayingClip(held.clip, kind, uri, chatKey, messageId);

  return {
    time,
    videoBackend,
    pauseHeldClip,
    toggleHeldClip,
    stopClip: stop,

    toggleClip(clip: Clip) {
      if (!store || isRecording()) return;
      if (isHeld(clip)) return toggleHeldClip();
      load(clip);
      start();
    },

    /** For a finger that drags along the clip. Whether it was playing, for `endScrub`. */
    beginScrub() {
      hop.clear();
      const wasOn = isOn;
      if (wasOn) pause();
      return wasOn;
    },
    seekHeldClip(seconds: number) {
      const own = held;
      if (!own) return;
      own.resumePoint = 0;
      attempt('seek', () => backendOf(own).seekTo(seconds));
    },
    endScrub(wasOn: boolean) {
      if (wasOn && !isOn && !isRecording()) start();
    },

    // For what binds the player to the store.
    setStore(next: AppStore | null) {
      store = next;
    },
    getHeld: () => held,
    pauseForRecording() {
      const own = held;
      if (!own) return;
      // A headset may have started it a moment ago.
      silence(own, 'recordingPause');
      if (!isOn) return;
      rest();
      pausedBy = 'recording';
      setPhase('paused');
    },
    resumeAfterRecording() {
      if (pausedBy === 'recording') start();
    },
    /** The user has turned to something else than what was recorded. */
    stayPaused() {
      if (pausedBy !== 'recording' || !held) return;
      pausedBy = null;
      releaseSlot(held);
    },
    /** Another sound has taken the slot. */
    yieldTo(uri: string | null) {
      if (isOn && uri !== held?.clip.uri) pause();
    },
    takeMessageId(messageId: number) {
      if (!held) return;
      held.clip = { ...held.clip, messageId };
      dispatch(actions.voiceIdentity({ uri: held.clip.uri, messageId }));
    },
  };
};
