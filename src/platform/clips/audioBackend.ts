import { type AudioPlayer, type AudioStatus, createAudioPlayer } from 'expo-audio';

import type { ClipBackend, NoteFailure } from './clipBackend';
import { fileAddress } from '../files/fileAddress';

const BUTTONS = { showSeekForward: false, showSeekBackward: false };

export const createAudioBackend = (note: NoteFailure, intervalMs = 250): ClipBackend => {
  let player: AudioPlayer | null = null;
  let listener: Parameters<ClipBackend['onStatus']>[0] = () => {};
  let hasControls = false;
  /** Grows with every load. */
  let generation = 0;
  let isSettled = true;

  const tell = (status: AudioStatus) => {
    const { currentTime, duration, isBuffering, isLoaded, didJustFinish } = status;
    // While it waits for data, the package repeats what was true before.
    const playing = status.playing && !isBuffering;
    const known = { currentTime, duration, playing, isBuffering, isLoaded, didJustFinish };
    listener({ ...known, error: false });
  };

  const open = () => {
    if (player) return player;
    player = createAudioPlayer(null, { updateInterval: intervalMs });
    player.addListener('playbackStatusUpdate', (status) => {
      if (isSettled) tell(status);
    });
    return player;
  };

  const seek = async (seconds: number) => {
    try {
      await player?.seekTo(seconds);
    } catch (error) {
      note('audioBackend.seek', error);
    }
  };

  /**
   * What was reported of the former source is on its way here, and comes before the answer to a call. A
   * timer wouldn't do: they stand still while the app is in the background.
   */
  const settle = async (opened: AudioPlayer) => {
    const own = ++generation;
    isSettled = false;
    await seek(0);
    if (own !== generation) return;
    isSettled = true;
    tell(opened.currentStatus);
  };

  return {
    load(address) {
      const opened = open();
      opened.replace(fileAddress(address));
      void settle(opened);
    },
    play: () => open().play(),
    pause: () => player?.pause(),
    seekTo: (seconds) => void seek(seconds),
    release: () => player?.pause(),
    end() {
      generation++;
      player?.remove();
      player?.release();
      player = null;
    },
    setOutsideControls(metadata) {
      if (!player) return;
      try {
        if (metadata && hasControls) player.updateLockScreenMetadata(metadata);
        else if (metadata) player.setActiveForLockScreen(true, metadata, BUTTONS);
        else if (hasControls) player.setActiveForLockScreen(false);
      } catch (error) {
        note('audioBackend.lockScreen', error);
      }
      hasControls = metadata !== null;
    },
    hasOutsideControls: () => hasControls,
    onStatus(next) {
      listener = next;
    },
  };
};
