import { launchImageLibraryAsync } from 'expo-image-picker';

/** A square picture in a file that the app has made itself. */
export interface SquarePhoto {
  uri: string;
  mimeType?: string;
  fileName?: string;
  width: number;
  height: number;
}

const QUALITY = 0.8;

/** Lets the user choose a picture of this device and cut a square out of it; null when they don't. */
export const pickSquarePhoto = async (): Promise<SquarePhoto | null> => {
  const { assets } = await launchImageLibraryAsync({
    mediaTypes: ['images'],
    allowsEditing: true,
    aspect: [1, 1],
    quality: QUALITY,
  });
  const picked = assets?.[0];
  if (!picked) return null;
  const { uri, mimeType, fileName, width, height } = picked;
  return { uri, mimeType, fileName: fileName ?? undefined, width, height };
};
