/*
 * Turns the platform's albums and assets into what the sheet lists and what an upload takes.
 * pickedFromGalleryAsset copies the fields, leaving out empty ones, and has mimeFromName derive
 * the type from the file name. resolveAssetForUpload builds on that, but replaces the uri with the
 * one from fileOfAsset and rejects when that does.
 */
import { fileOfAsset, readAlbums } from '@/platform/gallery/gallery';
import type { GalleryAlbum, GalleryAsset } from '@/platform/gallery/gallery.types';

import type { PickedAsset } from '../picked';

/** All that the library has. */
export const RECENT_ALBUM: GalleryAlbum = { id: null, title: 'Недавние', count: 0 };

export const fetchAlbums = async () => [RECENT_ALBUM, ...(await readAlbums())];

const MIME_TYPES: Record<string, string> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  heic: 'image/heic',
  heif: 'image/heif',
  webp: 'image/webp',
  gif: 'image/gif',
  mp4: 'video/mp4',
  mov: 'video/quicktime',
  m4v: 'video/x-m4v',
};

export const mimeFromName = (name?: string, kind?: GalleryAsset['kind']) => {
  const extension = /\.([a-z0-9]+)$/.exec(name?.toLowerCase() ?? '')?.[1];
  if (!extension) return undefined;
  // Looks at own keys only: a name ending in .constructor would otherwise yield a function
  // inherited from Object.
  if (Object.hasOwn(MIME_TYPES, extension)) return MIME_TYPES[extension];
  return kind === 'video' ? 'video/mp4' : undefined;
};

export const pickedFromGalleryAsset = (asset: GalleryAsset): PickedAsset => {
  const { uri, kind, fileName, width, height } = asset;
  const mimeType = mimeFromName(fileName, kind);
  return {
    uri,
    type: kind,
    ...(mimeType && { mimeType }),
    ...(fileName && { fileName }),
    ...(width && { width }),
    ...(height && { height }),
  };
};

/** Fails when the asset can't be attached. */
export const resolveAssetForUpload = async (asset: GalleryAsset): Promise<PickedAsset> => ({
  ...pickedFromGalleryAsset(asset),
  uri: await fileOfAsset(asset),
});
