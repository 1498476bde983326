import type { GalleryAsset } from './gallery.types';

const THUMBNAIL_SIDE = 320;

interface Chosen {
  file: File;
  asset: GalleryAsset;
}

/** The latest first. */
let chosen: Chosen[] = [];

export const chosenAssets = () => chosen.map(({ asset }) => asset);

export const chosenFile = (id: string) => chosen.find(({ asset }) => asset.id === id)?.file;

/** Lets the user choose files of the computer, none at all included. */
export const chooseFiles = async (allowVideo: boolean) => {
  const input = document.createElement('input');
  Object.assign(input, {
    type: 'file',
    multiple: true,
    accept: allowVideo ? 'image/*,video/*' : 'image/*',
  });
  await new Promise((resolve) => {
    input.addEventListener('change', resolve);
    input.addEventListener('cancel', resolve);
    input.click();
  });
  const added = await Promise.all(Array.from(input.files ?? [], describe));
  chosen = [...added, ...chosen];
};

const describe = async (file: File): Promise<Chosen> => {
  const isVideo = file.type.startsWith('video/');
  const asset: GalleryAsset = {
    id: crypto.randomUUID(),
    uri: URL.createObjectURL(file),
    kind: isVideo ? 'video' : 'image',
    durationMs: 0,
    fileName: file.name,
  };
  try {
    return { file, asset: { ...asset, ...(isVideo ? {} : await pictureFacts(file)) } };
  } catch {
    // It is shown all the same: the upload tells what is wrong with it.
    return { file, asset };
  }
};

const pictureFacts = async (file: File) => {
  const picture = await createImageBitmap(file);
  const { width, height } = picture;
  const scale = THUMBNAIL_SIDE / Math.min(width, height);
  const canvas = new OffscreenCanvas(Math.ceil(width * scale), Math.ceil(height * scale));
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height);
  picture.close();
  const thumbnail = await canvas.convertToBlob({ type: 'image/jpeg' });
  return { width, height, thumbnailUri: URL.createObjectURL(thumbnail) };
};
