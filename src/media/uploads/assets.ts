/** The local files of staged media, from picking until their message has been accepted. */
import { warnBg } from '@/lib/warnBg';
import { discardFile } from '@/platform/localFiles';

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

const release = ({ uri, ownedCopy }: LocalAsset) => {
  // A browser keeps what a blob address names until somebody lets go of it.
  if (!ownedCopy && !uri.startsWith('blob:')) return;
  try {
    discardFile(uri);
  } catch (error) {
    warnBg('assets.release', error);
  }
};

export const registerAsset = (clientKey: string, asset: LocalAsset) => {
  assets.set(clientKey, asset);
};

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
    if (!assets.has(clientKey)) release(asset);
  }
};

export const forgetAsset = (clientKey: string) => {
  const asset = assets.get(clientKey);
  assets.delete(clientKey);
  if (asset && !uploading.has(clientKey)) release(asset);
};

/** At logout. */
export const clearAllAssets = () => {
  for (const clientKey of assets.keys()) forgetAsset(clientKey);
};
