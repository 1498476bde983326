import { type AudioPlayer, type AudioStatus, createAudioPlayer } from 'expo-audio';

import { fileAddress } from '../fileAddress';
import type { ClipBackend, NoteFailure } from './clipBackend';

const BUTTONS = { showSeekForward: false, showSeekBackward: false };

export const createAudioBackend = (note: NoteFailure, intervalMs = 250): ClipBackend => {
  let player: AudioPlayer | null = null;
  let listener: Parameters<ClipBackend['onStatus']>[0] = () => {};
  let hasControls = false;
  let settling: ReturnType<typeof setTimeout> | undefined;

  const tell = (status: AudioStatus) => {
    const { currentTime, duration, playing, isBuffering, isLoaded, didJustFinish } = status;
    const known = { currentTime, duration, playing, isBuffering, isLoaded, didJustFinish };
    listener({ ...known, error: false });
  };

  const open = () => {
    if (player) return player;
    player = createAudioPlayer(null, { updateInterval: intervalMs });
    player.addListener('playbackStatusUpdate', (status) => {
      if (settling === undefined) tell(status);
    });
    return player;
  };

  return {
    load(address) {
      const opened = open();
      opened.replace(fileAddress(address));
      // What was reported of the former source is on its way here, and comes before the timer.
      clearTimeout(settling);
      settling = setTimeout(() => {
        settling = undefined;
        tell(opened.currentStatus);
      });
    },
    play: () => open().play(),
    pause: () => player?.pause(),
    seekTo: (seconds) => void player?.seekTo(seconds).catch((e) => note('audioBackend.seek', e)),
    release: () => player?.pause(),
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
