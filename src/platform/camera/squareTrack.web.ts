/** How the camera at the front is shown. */
export const MIRRORED = 'scaleX(-1)';

/**
 * The middle of what an element shows, as it shows it. The camera behind the element may change: a recorder
 * ends when its own track does.
 */
export const squareTrack = (picture: HTMLVideoElement, side: number) => {
  const canvas = document.createElement('canvas');
  canvas.width = side;
  canvas.height = side;
  const context = canvas.getContext('2d', { alpha: false })!;
  const [track] = canvas.captureStream().getVideoTracks();
  const draw = () => {
    if (track.readyState === 'ended') return;
    const { videoWidth, videoHeight, style } = picture;
    const shorter = Math.min(videoWidth, videoHeight);
    const [x, y] = [(videoWidth - shorter) / 2, (videoHeight - shorter) / 2];
    if (style.transform === MIRRORED) context.setTransform(-1, 0, 0, 1, side, 0);
    else context.resetTransform();
    context.drawImage(picture, x, y, shorter, shorter, 0, 0, side, side);
    picture.requestVideoFrameCallback(draw);
  };
  draw();
  return track;
};
