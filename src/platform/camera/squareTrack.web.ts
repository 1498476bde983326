/** The middle of an element's picture. The camera behind it may change: a recorder ends when its own track does. */
export const squareTrack = (picture: HTMLVideoElement, side: number) => {
  const canvas = document.createElement('canvas');
  canvas.width = side;
  canvas.height = side;
  const context = canvas.getContext('2d', { alpha: false })!;
  const [track] = canvas.captureStream().getVideoTracks();
  const draw = () => {
    if (track.readyState === 'ended') return;
    const { videoWidth, videoHeight } = picture;
    const shorter = Math.min(videoWidth, videoHeight);
    const [x, y] = [(videoWidth - shorter) / 2, (videoHeight - shorter) / 2];
    context.drawImage(picture, x, y, shorter, shorter, 0, 0, side, side);
    picture.requestVideoFrameCallback(draw);
  };
  draw();
  return track;
};
