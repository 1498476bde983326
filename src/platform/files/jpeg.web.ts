/*
 * Redraws a picture in full size on an offscreen canvas and keeps the JPEG made from it under a
 * new blob address.
 */
import { blobAt, keepBlob } from './blobFiles';

export const toJpeg = async (uri: string, quality: number) => {
  const picture = await createImageBitmap(await blobAt(uri));
  const canvas = new OffscreenCanvas(picture.width, picture.height);
  canvas.getContext('2d')?.drawImage(picture, 0, 0);
  picture.close();
  return keepBlob(await canvas.convertToBlob({ type: 'image/jpeg', quality }));
};
