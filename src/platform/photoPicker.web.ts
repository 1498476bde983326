import { askForFiles } from './files/askForFiles';
import { keepBlob } from './files/blobFiles';
import type { SquarePhoto } from './photoPicker';

const QUALITY = 0.8;

/** A browser has no tool for cutting: it takes the square in the middle. */
export const pickSquarePhoto = async (): Promise<SquarePhoto | null> => {
  const [file] = await askForFiles('image/*');
  return file ? middleSquareOf(file) : null;
};

const middleSquareOf = async (file: File): Promise<SquarePhoto> => {
  const picture = await createImageBitmap(file);
  const side = Math.min(picture.width, picture.height);
  const canvas = new OffscreenCanvas(side, side);
  const left = (picture.width - side) / 2;
  const top = (picture.height - side) / 2;
  canvas.getContext('2d')?.drawImage(picture, left, top, side, side, 0, 0, side, side);
  picture.close();
  // Only a PNG may have parts that one can look through.
  const type = file.type === 'image/png' ? file.type : 'image/jpeg';
  const square = await canvas.convertToBlob({ type, quality: QUALITY });
  const fileName = type === file.type ? file.name : `${file.name.replace(/\.[^.]+$/, '')}.jpg`;
  return { uri: keepBlob(square), mimeType: type, fileName, width: side, height: side };
};
