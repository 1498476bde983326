/** Prepares pictures for the server and takes stills out of videos. */
import { withTimeout } from '@/lib/withTimeout';
import { toJpeg } from '@/platform/files/jpeg';
import { appFolders, copyToCache } from '@/platform/files/localFiles';
import { videoFrame } from '@/platform/video/videoFrame';

import { type LocalAsset, newFile, discardOwnCopy } from './assets';
import { createUploadGate } from './gate';
import { ACCEPTED_IMAGE_MIME } from './limits';
import { cacheCopyName, needsCacheCopy } from './transports';

const POSTER_AT_MS = 500;
const DECODE_TIMEOUT_MS = 10_000;
const JPEG_QUALITY = 0.8;

const EXTENSION = /\.[^./\\]+$/;

/** The picture itself, or a JPEG copy of one that the photo server doesn't take. */
export const toUploadable = async (asset: LocalAsset): Promise<LocalAsset> => {
  if (asset.kind !== 'image' || ACCEPTED_IMAGE_MIME.has(asset.mime)) return asset;
  return {
    uri: await newFile(toJpeg(asset.uri, JPEG_QUALITY)),
    kind: 'image',
    mime: 'image/jpeg',
    name: `${asset.name.replace(EXTENSION, '')}.jpg`,
  };
};

let copies = 0;

const posterFrame = async (uri: string, timeoutMs?: number) => {
  const [address] = uri.split('#', 1);
  let copy: string | undefined;
  try {
    if (needsCacheCopy(address, appFolders())) {
      copy = await copyToCache(address, cacheCopyName('video.mp4', `vt${copies++}`));
    }
    const frame = newFile(videoFrame(copy ?? address, POSTER_AT_MS));
    return await (timeoutMs ? withTimeout(frame, timeoutMs) : frame);
  } catch {
    return undefined;
  } finally {
    if (copy) discardOwnCopy(copy);
  }
};

/** Few at a time, since each loads its video from the network. */
const decoders = createUploadGate({ max: 3, staleAfterMs: Infinity, now: Date.now });
const decoding = new Map<string, Promise<string | undefined>>();

const remotePoster = async (address: string) => {
  const leave = await decoders.acquire(address);
  const frame = await posterFrame(address, DECODE_TIMEOUT_MS);
  leave();
  decoding.delete(address);
  return frame?.uri;
};

/** The address of a still picture, if one can be had. Never fails. */
export const videoThumbnail = async (uri: string) => {
  if (!uri.startsWith('http')) return (await posterFrame(uri))?.uri;
  const poster = decoding.get(uri) ?? remotePoster(uri);
  decoding.set(uri, poster);
  return poster;
};

/** The size in which a video is shown, which its file may store turned. Never fails. */
export const videoDisplayDims = async (uri: string) => {
  const frame = await posterFrame(uri, DECODE_TIMEOUT_MS);
  if (!frame) return undefined;
  discardOwnCopy(frame.uri);
  const { width, height } = frame;
  return width > 0 && height > 0 ? { width, height } : undefined;
};

/** Stills for a filmstrip, told one after another as they are ready, for as long as somebody wants them. */
export const videoFrames = async (
  uri: string,
  timesMs: readonly number[],
  onFrame: (index: number, frame?: string) => void,
  isWanted = () => true,
) => {
  for (const [index, timeMs] of timesMs.entries()) {
    if (!isWanted()) return;
    const frame = await newFile(videoFrame(uri, timeMs)).catch(() => undefined);
    onFrame(index, frame?.uri);
  }
};
