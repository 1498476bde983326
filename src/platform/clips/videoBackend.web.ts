/*
 * Fits the browser's video element to the interface that the phone's backend also has, on top of
 * the shared element backend.
 */
import type { VideoBackend } from './clipBackend';
import { createElementBackend } from './mediaElement';

const createVideo = () => {
  const video = document.createElement('video');
  video.playsInline = true;
  video.disablePictureInPicture = true;
  return video;
};

export const createVideoBackend = (): VideoBackend<HTMLVideoElement> => {
  const backend = createElementBackend(createVideo, 50);
  return {
    ...backend,
    release() {
      const video = backend.open();
      video.pause();
      // Taking the attribute away doesn't unload the video by itself; the `load` after it makes
      // the element drop its source.
      video.removeAttribute('src');
      video.load();
      backend.tell();
    },
    player: backend.open,
    // The element is there as soon as somebody asks for it.
    onPlayerChange: () => () => {},
  };
};
