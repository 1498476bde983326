import { blobAt } from './files/blobFiles';

/**
 * Browsers take only PNG. They allow it only just after a tap, however long the picture takes: so it is
 * promised to them at once.
 */
export const copyPicture = (uri: Promise<string>) =>
  navigator.clipboard.write([new ClipboardItem({ 'image/png': pngOf(uri) })]);

const pngOf = async (uri: Promise<string>) => {
  const picture = await createImageBitmap(await blobAt(await uri));
  const canvas = new OffscreenCanvas(picture.width, picture.height);
  canvas.getContext('2d')?.drawImage(picture, 0, 0);
  picture.close();
  return canvas.convertToBlob();
};
