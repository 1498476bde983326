/** The local files of staged media, from picking until their message has been accepted. */
import { warnBg } from '@/lib/warnBg';
import { discardAllFiles, discardFile } from '@/platform/files/localFiles';
import { atLogout, untilLogout } from '@/store/sameSession';

import type { UploadKind } from './types';

/** A file picked or recorded on this device. */
export interface LocalAsset {
  uri: string;
  kind: UploadKind;
  /** With its extension. */
  name: string;
  mime: string;
  /** In bytes. */
  size?: number;
  width?: number;
  height?: number;
  durationMs?: number;
  waveform?: number[];
  /** Side of a video note's square frame. */
  dimension?: number;
  /** The app made this file itself and deletes it; any other belongs to the user. */
  ownedCopy?: true;
}

const assets = new Map<string, LocalAsset>();
/** Items whose files are being read. */
const uploading = new Set<string>();

/** In a browser, which keeps what a blob address names until somebody lets go of it. */
const isBlob = (uri: string) => uri.startsWith('blob:');

/** For an asset that no upload reads and no message shows. */
export const releaseOwnedCopy = ({ uri, ownedCopy }: { uri: string; ownedCopy?: boolean }) => {
  if (!ownedCopy && !isBlob(uri)) return;
  try {
    discardFile(uri);
  } catch (error) {
    warnBg('assets.release', error);
  }
};

/** For a file that the app has just made itself. */
export const discardOwnCopy = (uri: string) => releaseOwnedCopy({ uri, ownedCopy: true });

/**
 * For files that are made or loaded in the cache, as an address or a record with one. A logout empties it;
 * what is ready only afterwards is deleted, and nobody gets it.
 */
export const newFile = async <Made extends string | { uri: string }>(making: Promise<Made>) => {
  const isSameSession = untilLogout();
  const made = await making;
  if (isSameSession()) return made;
  discardOwnCopy(typeof made === 'string' ? made : made.uri);
  throw new Error('The user has logged out');
};

export const registerAsset = (clientKey: string, asset: LocalAsset) => {
  assets.set(clientKey, asset);
};

export const assetOf = (clientKey: string) => assets.get(clientKey);

/** Runs an upload, unless the item is gone. Its file stays until the end, whatever happens meanwhile. */
export const uploadAsset = async (
  clientKey: string,
  upload: (asset: LocalAsset) => Promise<void>,
) => {
  const asset = assets.get(clientKey);
  if (!asset) return;
  uploading.add(clientKey);
  try {
    await upload(asset);
  } finally {
    uploading.delete(clientKey);
    if (!assets.has(clientKey)) releaseOwnedCopy(asset);
  }
};

/** The item was taken out. */
export const dropAsset = (clientKey: string) => {
  const asset = assets.get(clientKey);
  assets.delete(clientKey);
  if (asset && !uploading.has(clientKey)) releaseOwnedCopy(asset);
};

const isRecording = ({ kind }: LocalAsset) => kind === 'audio' || kind === 'videoNote';

/** Their message has been accepted. It goes on showing blobs and playing recordings from here. */
export const forgetAssets = (clientKeys: readonly string[]) => {
  for (const clientKey of clientKeys) {
    const asset = assets.get(clientKey);
    assets.delete(clientKey);
    if (asset && !isRecording(asset) && !isBlob(asset.uri)) releaseOwnedCopy(asset);
  }
};

/** Nothing of the user stays on the device. */
export const clearAllAssets = () => {
  for (const clientKey of assets.keys()) dropAsset(clientKey);
  discardAllFiles();
};
atLogout('assets', clearAllAssets);
