import { createAudioPlayer } from 'expo-audio';

/** A short sound of the app's own. One that can't be loaded or played stays silent. */
export const createSound = (address: string) => {
  const player = createAudioPlayer(address);

  const playAnew = async () => {
    // It gave up, for example because the app was started without a connection.
    if (player.currentStatus.playbackState === 'idle') player.replace(address);
    await player.seekTo(0);
    player.play();
  };

  return {
    /** From its beginning, also when it is still playing. Settles once it has begun. */
    play: () => playAnew().catch(() => {}),
    release() {
      player.remove();
      player.release();
    },
  };
};
