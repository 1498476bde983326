/*
 * Remembers under which blob address each name was kept, and fetches anew once that address yields
 * no file any more.
 */
import { blobAt, keepBlob } from './blobFiles';
import { fileInfo } from './localFiles';

const files = new Map<string, string>();

export const downloadOnce = async (address: string, name: string) => {
  const held = files.get(name);
  // A logout lets go of all files.
  if (held && (await fileInfo(held)).exists) return held;
  const file = keepBlob(await blobAt(address));
  files.set(name, file);
  return file;
};
