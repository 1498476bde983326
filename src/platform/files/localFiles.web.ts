/** A browser has no folders: files live behind blob addresses. */
import { blobAt, keepBlob, letGoOf, letGoOfAll } from './blobFiles';
import type { FileInfo } from './localFiles';

export const isLocalFile = (uri: string | null | undefined) =>
  /^(blob|file|content):/.test(uri ?? '');

export const discardFile = letGoOf;

/**
 * A failed lookup of whatever kind counts as a missing file. An address that isn't a kept blob is
 * fetched whole just to learn its size.
 */
export const fileInfo = async (uri: string): Promise<FileInfo> => {
  try {
    return { exists: true, size: (await blobAt(uri)).size };
  } catch {
    return { exists: false };
  }
};

/**
 * The same blob gets a second address, so letting go of one leaves the other working.
 */
export const copyToCache = async (uri: string, _name: string) => keepBlob(await blobAt(uri));

export const appFolders = (): string[] => [];

export const discardAllFiles = letGoOfAll;
