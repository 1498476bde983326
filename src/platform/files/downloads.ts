import { File, Paths } from 'expo-file-system';

import { fileAddress } from './fileAddress';
import { randomUuid } from '../randomUuid';

/** The file of that name in the cache. It stands there only as a whole: until then it is loaded beside it. */
export const downloadOnce = async (address: string, name: string) => {
  const file = new File(Paths.cache, name);
  if (file.exists) return file.uri;
  const part = new File(Paths.cache, `${randomUuid()}.part`);
  try {
    await File.downloadFileAsync(fileAddress(address), part);
    await part.move(new File(Paths.cache, name), { overwrite: true });
    return file.uri;
  } catch (error) {
    if (part.exists) part.delete();
    throw error;
  }
};
