/** A short sound of the app's own. One that can't be loaded or played stays silent. */
export const createSound = (address: string) => {
  const audio = new Audio(address);

  return {
    /** From its beginning, also when it is still playing. */
    async play() {
      if (audio.error) audio.load();
      audio.currentTime = 0;
      // A browser refuses until the page has been touched once.
      audio.play().catch(() => {});
    },
    release() {
      audio.pause();
      audio.removeAttribute('src');
    },
  };
};
