import { type Directory, File, Paths } from 'expo-file-system';

export interface FileInfo {
  exists: boolean;
  /** In bytes. */
  size?: number;
}

/** A file on this device, as only the app itself names it. */
export const isLocalFile = (uri: string | null | undefined) => /^(file|content):/.test(uri ?? '');

/** Deletes a file of the app's own. */
export const discardFile = (uri: string) => {
  const file = new File(uri);
  if (file.exists) file.delete();
};

export const fileInfo = async (uri: string): Promise<FileInfo> => {
  const file = new File(uri);
  return file.exists ? { exists: true, size: file.size } : { exists: false };
};

/** Replaces what an earlier run of the app may have left under the name. */
export const copyToCache = async (uri: string, name: string) => {
  const copy = new File(Paths.cache, name);
  await new File(uri).copy(copy, { overwrite: true });
  return copy.uri;
};

/** Where the app's own files lie. Packages can read what is elsewhere only in part. */
export const appFolders = () => [Paths.cache.uri, Paths.document.uri];

/** Folders in the cache where packages put frames, converted pictures, recordings and what `Picture` loads. */
const USERS_FOLDERS = [
  'VideoThumbnails',
  'ImageManipulator',
  'ImagePicker',
  'Audio',
  'image_cache',
];

/** Other folders hold the system's own caches, and some files belong to the app itself. */
const isUsers = (entry: File | Directory) =>
  entry instanceof File
    ? !entry.name.startsWith('ExponentAsset-')
    : USERS_FOLDERS.includes(entry.name);

/** Deletes the copies, recordings, frames and downloads that a user leaves behind. */
export const discardAllFiles = () => {
  for (const entry of Paths.cache.list().filter(isUsers)) {
    try {
      entry.delete();
    } catch {
      // One that is busy keeps none of the others.
    }
  }
};
