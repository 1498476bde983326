import { setImageAsync } from 'expo-clipboard';
import { File, Paths } from 'expo-file-system';

import { fileAddress } from './fileAddress';
import { randomUuid } from './randomUuid';

/** Puts the picture at the address on the clipboard. The phone turns whatever kind it is into its own. */
export const copyPicture = async (address: string) => {
  if (address.startsWith('file://')) return copyFile(new File(address));
  const copy = new File(Paths.cache, `clipboard-${randomUuid()}`);
  try {
    await copyFile(await File.downloadFileAsync(fileAddress(address), copy));
  } finally {
    if (copy.exists) copy.delete();
  }
};

const copyFile = async (file: File) => setImageAsync(await file.base64());
