/*
 * Takes one picture out of a video as a JPEG blob, with a video element that never joins the page.
 * The element loads, seeks and is then drawn on a canvas; each wait ends by its event, an error or
 * the time limit. A failure at any step rejects the promise, after the element has been unloaded.
 */
import type { VideoFrame } from './videoFrame';
import { blobAt, keepBlob } from '../files/blobFiles';

/** A browser may never say that it can't read a video. */
const PATIENCE_MS = 10_000;

const next = (video: HTMLVideoElement, event: string) =>
  new Promise<void>((resolve, reject) => {
    const fail = () => reject(new Error(video.error?.message || 'video: no frame'));
    const timer = setTimeout(fail, PATIENCE_MS);
    video.addEventListener(event, () => resolve(clearTimeout(timer)), { once: true });
    video.addEventListener('error', fail, { once: true });
  });

/** A video reads its file bit by bit, while others may let go of the address. */
const withOwnAddress = async <Result>(uri: string, read: (address: string) => Promise<Result>) => {
  if (!uri.startsWith('blob:')) return read(uri);
  const address = URL.createObjectURL(await blobAt(uri));
  try {
    // Without this await the address would be revoked before the video has been read.
    return await read(address);
  } finally {
    URL.revokeObjectURL(address);
  }
};

export const videoFrame = (uri: string, timeMs: number) =>
  withOwnAddress(uri, (address) => frameAt(address, timeMs));

const frameAt = async (uri: string, timeMs: number): Promise<VideoFrame> => {
  const video = document.createElement('video');
  video.muted = true;
  video.preload = 'auto';
  // Else the canvas may not be read.
  video.crossOrigin = 'anonymous';
  // Listens before the source is set, so that the event can't come first.
  const isLoaded = next(video, 'loadeddata');
  video.src = uri;
  try {
    await isLoaded;
    const end = Number.isFinite(video.duration) ? video.duration : Infinity;
    const isThere = next(video, 'seeked');
    // Stays 0.05 s short of the end: 9990 ms into a 10 s video becomes 9.95.
    video.currentTime = Math.min(timeMs / 1000, Math.max(0, end - 0.05));
    await isThere;
    const { videoWidth: width, videoHeight: height } = video;
    const canvas = new OffscreenCanvas(width, height);
    canvas.getContext('2d')?.drawImage(video, 0, 0);
    const blob = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.8 });
    return { uri: keepBlob(blob), width, height };
  } finally {
    video.removeAttribute('src');
    video.load();
  }
};
