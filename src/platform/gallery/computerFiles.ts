/*
 * Serves as the gallery for files picked on a computer. `chooseFiles` gives each picked file an
 * address, its measures and a thumbnail, and puts the new ones ahead of those in `chosen`. That
 * list carries a check that turns false once all blobs have been let go of, upon which
 * `chosenAssets` starts an empty one.
 */
import type { GalleryAsset } from './gallery.types';
import { askForFiles } from '../files/askForFiles';
import { blobAt, keepBlob, letGoOf, untilLetGoOfAll } from '../files/blobFiles';
import { videoFrame } from '../video/videoFrame';

const THUMBNAIL_SIDE = 320;
const STILL_AT_MS = 500;

const none = () => ({ assets: [] as GalleryAsset[], isKept: untilLetGoOfAll() });

/** The latest first, until their user logs out. */
let chosen = none();

export const chosenAssets = () => {
  if (!chosen.isKept()) chosen = none();
  return chosen.assets;
};

/** Lets the user choose files of the computer, none at all included. */
export const chooseFiles = async (allowVideo: boolean) => {
  // Marked before the window opens, so that a logout while the user still chooses, or while files
  // are being described, is noticed.
  const isKept = untilLetGoOfAll();
  const files = await askForFiles(allowVideo ? 'image/*,video/*' : 'image/*', { multiple: true });
  const added = await Promise.all(files.map(describe));
  // After a logout in between, the new addresses belong to nobody and are given up; without a
  // thumbnail, the file's own address fills its place.
  if (isKept()) chosen = { assets: [...added, ...chosenAssets()], isKept };
  else for (const { uri, thumbnailUri = uri } of added) [uri, thumbnailUri].forEach(letGoOf);
};

const describe = async (file: File): Promise<GalleryAsset> => {
  const asset: GalleryAsset = {
    id: crypto.randomUUID(),
    uri: keepBlob(file),
    kind: file.type.startsWith('video/') ? 'video' : 'image',
    durationMs: 0,
    fileName: file.name,
  };
  try {
    const picture = asset.kind === 'video' ? await stillOf(asset.uri) : file;
    return { ...asset, ...(await pictureFacts(picture)) };
  } catch {
    // It is shown all the same: the upload tells what is wrong with it.
    return asset;
  }
};

const stillOf = async (video: string) => {
  const { uri } = await videoFrame(video, STILL_AT_MS);
  // The blob is fetched first, because its address can't be looked up after `letGoOf`.
  const picture = await blobAt(uri);
  letGoOf(uri);
  return picture;
};

const pictureFacts = async (blob: Blob) => {
  const picture = await createImageBitmap(blob);
  const { width, height } = picture;
  // Brings the shorter side to 320: 1280 × 640 is scaled by 0.5 to 640 × 320. Smaller pictures are
  // enlarged.
  const scale = THUMBNAIL_SIDE / Math.min(width, height);
  const canvas = new OffscreenCanvas(Math.ceil(width * scale), Math.ceil(height * scale));
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height);
  picture.close();
  const thumbnail = await canvas.convertToBlob({ type: 'image/jpeg' });
  return { width, height, thumbnailUri: keepBlob(thumbnail) };
};
