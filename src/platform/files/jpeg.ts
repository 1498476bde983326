import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';

/** A JPEG copy of a picture in its full size. `quality` goes from 0 to 1. */
export const toJpeg = async (uri: string, quality: number) => {
  const work = ImageManipulator.manipulate(uri);
  try {
    const picture = await work.renderAsync();
    try {
      const file = await picture.saveAsync({ format: SaveFormat.JPEG, compress: quality });
      return file.uri;
    } finally {
      picture.release();
    }
  } finally {
    // Both hold its pixels, which would otherwise stay until the next garbage collection.
    work.release();
  }
};
